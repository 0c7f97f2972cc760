namespace Orrery.Gameplay;

/// <summary>Event of one tick on a factory: it shall make a card's units, if the player can pay.</summary>
public struct BuildUnitRequest : IStructComponent
{
    /// <summary>Who played the card.</summary>
    public Entity owner;
    public UnitType unitType;
    public int unitSlotId;

    /// <summary>Where the units shall go.</summary>
    public float3 worldPos;
}
