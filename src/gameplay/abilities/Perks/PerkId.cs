namespace Orrery.Gameplay;

/// <summary>By which cards name the perk. Those that come with it have the same.</summary>
public struct PerkId : IComponentStatic
{
    public int perkId;
}
