namespace Orrery.Gameplay;

/// <summary>By which cards name the perk.</summary>
public struct PerkId : IComponentStatic
{
    public int perkId;
}
