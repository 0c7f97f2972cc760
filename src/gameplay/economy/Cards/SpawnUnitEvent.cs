namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick, on new units and on the building that created them.</summary>
public struct SpawnUnitEvent : IStructComponent
{
    public UnitType unitType;
    public float3 targetPos;

    /// <summary>The building that created the unit.</summary>
    public Entity rootEntity;

    /// <summary>Index of the unit among those that the card created.</summary>
    public int index;
    public int unitSlot;

    /// <summary>Set on factories, where the event refers to the unit that was created, not to the building.</summary>
    public bool checkUnitSlot;
}
