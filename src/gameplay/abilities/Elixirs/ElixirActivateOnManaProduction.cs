namespace Orrery.Gameplay;

/// <summary>A building has paid, while this hour comes. Day and Sunrise, Night and Sunrise go together; all day are Sunrise and Sunset.</summary>
public struct ElixirActivateOnManaProduction : IComponentStatic
{
    public DayNightMode dayNightMode;
}
