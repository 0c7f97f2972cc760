using Loam.ECS;

namespace Orrery.Gameplay;

public struct UnitHealth : IStructComponent
{
    /// <summary>Health at the start; afterwards the health that is left.</summary>
    public float value;
}

/// <summary>Falls with damage and rises with healing.</summary>
public struct UnitHealthRuntime : IStructComponent
{
    public float value;
}

public struct UnitHealthMax : IStructComponent
{
    public float value;
}

public struct UnitHealthMaxRuntime : IStructComponent
{
    public float value;
}

public struct UnitArmor : IStructComponent
{
    /// <summary>Armour is used up before health.</summary>
    public float value;
}

public struct UnitArmorRuntime : IStructComponent
{
    public float value;
}

public struct UnitArmorMax : IStructComponent
{
    public float value;
}

public struct UnitArmorMaxRuntime : IStructComponent
{
    public float value;
}

/// <summary>The share of health that perks gave, for the bar over the unit.</summary>
public struct UnitAdditionalHealth : IStructComponent
{
    public float factor;
}

/// <summary>The share of armour that perks gave, for the bar over the unit.</summary>
public struct UnitAdditionalArmor : IStructComponent
{
    public float factor;
}

/// <summary>The armour comes from a perk, not from the template.</summary>
public struct IsCustomArmor : IStructComponent;
