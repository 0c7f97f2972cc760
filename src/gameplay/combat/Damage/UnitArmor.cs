namespace Orrery.Gameplay;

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
