namespace Orrery.Gameplay;

/// <summary>The id by which cards refer to the perk. Its child perks have the same id.</summary>
public struct PerkId : IComponentStatic
{
    public int perkId;
}
