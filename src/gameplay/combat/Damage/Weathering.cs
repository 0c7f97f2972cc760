namespace Orrery.Gameplay;

/// <summary>The sea air wears the building's walls: the later the match, the deeper each hit goes.</summary>
public struct Weathering : IStructComponent
{
    /// <summary>Second of the match from which on hits go deeper.</summary>
    public float from;

    /// <summary>What each minute adds to a hit, as a share of it.</summary>
    public float perMinute;

    /// <summary>What a hit of this value takes from the unit now. Healing stays as it is.</summary>
    public static float GetHitValue(in Entity unit, float value)
    {
        if (value <= 0f || !unit.TryRead(out Weathering weathering))
            return value;
        float time = Worlds.current.ReadSharedData<GameTime>().elapsed;
        return value * (1f + weathering.perMinute * math.max(0f, time - weathering.from) / 60f);
    }
}
