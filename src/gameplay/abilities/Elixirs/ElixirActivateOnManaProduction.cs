namespace Orrery.Gameplay;

/// <summary>
/// Activates the elixir when a building produces mana while this phase of the day approaches. Phases are compared as bits, so Sunrise also matches Day and
/// Night. Sunrise and Sunset together cover the whole day.
/// </summary>
public struct ElixirActivateOnManaProduction : IComponentStatic
{
    public DayNightMode dayNightMode;
}
