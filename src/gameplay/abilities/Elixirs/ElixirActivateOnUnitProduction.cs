namespace Orrery.Gameplay;

/// <summary>
/// Activates the elixir when a factory starts its cooldown while this phase of the day approaches. Phases match as for <see
/// cref="ElixirActivateOnManaProduction"/>.
/// </summary>
public struct ElixirActivateOnUnitProduction : IComponentStatic
{
    public DayNightMode dayNightMode;
}
