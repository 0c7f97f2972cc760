namespace Orrery.Gameplay;

/// <summary>Event on a factory that lasts for one tick: it should create a card's units if the player can pay for them.</summary>
public struct BuildUnitRequest : IStructComponent
{
    /// <summary>The player who played the card.</summary>
    public Entity owner;
    public UnitType unitType;
    public int unitSlotId;

    /// <summary>The destination of the units.</summary>
    public float3 worldPos;
}
