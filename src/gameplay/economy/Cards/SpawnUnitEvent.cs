namespace Orrery.Gameplay;

/// <summary>Event of one tick, on new units and on the building that made them.</summary>
public struct SpawnUnitEvent : IStructComponent
{
    public UnitType unitType;
    public float3 targetPos;

    /// <summary>Who made it.</summary>
    public Entity rootEntity;

    /// <summary>Its number within the card's group.</summary>
    public int index;
    public int unitSlot;

    /// <summary>Set on factories: the event is about the unit that the slot's card made, not about the building.</summary>
    public bool checkUnitSlot;
}
