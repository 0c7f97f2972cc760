namespace Orrery.Gameplay;

/// <summary>The group of a unit's card. In a damage table None stands for every group.</summary>
public enum UnitGroupType
{
    None,
    GroundUnit,
    Building,
    AirUnit,
    Group4,
}
