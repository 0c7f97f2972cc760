namespace Orrery.Gameplay;

/// <summary>
/// Keeps together those who attack on one order: the quick walk with the slow, and who is behind hurries. Each at his own speed, they would
/// arrive one by one, and fall so.
/// </summary>
sealed class MarchingPace
{
    readonly List<Entity> units = [];
    readonly List<float> speeds = [],
        ways = [];

    /// <summary>How fast the unit walks now.</summary>
    public static float GetSpeed(State state, in Entity unit)
    {
        float speed = state.Read<SpeedRuntime>(unit).value,
            pace = state.Read<UnitAttackOrder>(unit).pace;
        return pace > 0f && pace < speed && !state.Has<ManualAttackTarget>(unit) ? pace : speed;
    }

    /// <param name="unit">Has been given the order.</param>
    public void Add(in Entity unit)
    {
        units.Add(unit);
        speeds.Add(unit.Read<SpeedRuntime>().value);
        ways.Add(WayOf(in unit));
    }

    /// <summary>Sets the pace of all who were added, and forgets them.</summary>
    public void Apply()
    {
        if (units.Count > 1)
        {
            speeds.Sort();
            ways.Sort();
            // A few very slow ones, or some who have just been called, don't hold up the army.
            float common = speeds[speeds.Count / 4],
                middle = math.max(1f, ways[ways.Count / 2]);
            foreach (var unit in units)
                unit.Get<UnitAttackOrder>().pace = common * math.max(1f, WayOf(in unit) / middle);
        }
        units.Clear();
        speeds.Clear();
        ways.Clear();
    }

    static float WayOf(in Entity unit) => math.distance(unit.GetPosition(), unit.Read<UnitHasOrder>().targetPos);
}
