namespace Orrery.Gameplay;

/// <summary>Only so much of the building breaks at once, however many strike: its owner has time to come home.</summary>
public struct ThickWalls : IStructComponent
{
    /// <summary>Health that fighters can take in a second, also by fire and poison. What goes beyond it is lost.</summary>
    public float perSecond;

    /// <summary>Second of the match until which that holds.</summary>
    public float until;

    /// <summary>The same from then on, or 0 when nothing is lost any more.</summary>
    public float perSecondLater;

    /// <summary>What so much damage still breaks. Healing stays as it is.</summary>
    public static float TakeDamage(in Entity unit, float value)
    {
        if (value <= 0f || !unit.TryRead(out ThickWalls walls))
            return value;
        float perSecond = Worlds.current.ReadSharedData<GameTime>().elapsed < walls.until ? walls.perSecond : walls.perSecondLater;
        if (perSecond <= 0f)
            return value;
        ref var blows = ref unit.Get<ThickWallsRuntime>();
        // Not the match's clock, which some maps don't have.
        float now = Worlds.current.GetCurrentTick().v * Worlds.current.GetTickTime();
        blows.suffered = math.max(0f, blows.suffered - perSecond * (now - blows.time));
        blows.time = now;
        // The damage that is allowed in a second may also come in a single hit.
        float broken = math.min(value, perSecond - blows.suffered);
        blows.suffered += broken;
        return broken;
    }
}

public struct ThickWallsRuntime : IStructComponent
{
    /// <summary>The damage taken lately. It falls by the allowed damage per second.</summary>
    public float suffered;

    /// <summary>Seconds of simulated time at which that was counted.</summary>
    public float time;
}
