namespace Orrery.Gameplay;

/// <summary>The building is a mine.</summary>
public struct ManaPointProduction : IStructComponent
{
    /// <summary>Seconds from one payment to the next.</summary>
    public float time;

    /// <summary>Mana per payment. It is subtracted from the mana that is left in the mine.</summary>
    public int value;
}

/// <summary>The mine isn't removed when it is empty, and continues to produce mana.</summary>
public struct ManaPointProductionDontDestroy : IStructComponent;
