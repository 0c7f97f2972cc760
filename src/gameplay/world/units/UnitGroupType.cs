namespace Orrery.Gameplay;

/// <summary>The group of a unit's card. In a damage table, None stands for all groups.</summary>
public enum UnitGroupType
{
    None,
    GroundUnit,
    Building,
    AirUnit,
    Group4,
}
