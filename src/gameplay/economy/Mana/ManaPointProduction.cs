namespace Orrery.Gameplay;

/// <summary>The building is a mine.</summary>
public struct ManaPointProduction : IStructComponent
{
    /// <summary>Seconds between two payments.</summary>
    public float time;

    /// <summary>Mana, taken from what is left in the mine.</summary>
    public int value;
}

/// <summary>An empty mine stays, and goes on paying.</summary>
public struct ManaPointProductionDontDestroy : IStructComponent;
