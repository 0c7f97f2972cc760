namespace Orrery.Gameplay;

/// <summary>A factory begins to rest.</summary>
/// <inheritdoc cref="ElixirActivateOnManaProduction"/>
public struct ElixirActivateOnUnitProduction : IComponentStatic
{
    public DayNightMode dayNightMode;
}
