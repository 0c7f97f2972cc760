namespace Orrery.Gameplay;

/// <summary>The sea air wears down the building's walls: hits do more damage the longer the match lasts.</summary>
public struct Weathering : IStructComponent
{
    /// <summary>Hits do more damage from this time of the match on, in seconds.</summary>
    public float from;

    /// <summary>Additional damage per minute, as a share of the hit.</summary>
    public float perMinute;

    /// <summary>Returns the damage that a hit of this value does at the current time. Healing isn't changed.</summary>
    public static float GetHitValue(in Entity unit, float value)
    {
        if (value <= 0f || !unit.TryRead(out Weathering weathering))
            return value;
        float time = Worlds.current.ReadSharedData<GameTime>().elapsed;
        return value * (1f + weathering.perMinute * math.max(0f, time - weathering.from) / 60f);
    }
}
