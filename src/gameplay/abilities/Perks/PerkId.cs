using Loam.ECS;

namespace Orrery.Gameplay;

// What perks are written with. None of it is stored on entities.

/// <summary>By which cards name the perk.</summary>
public struct PerkId : IComponentStatic
{
    public int perkId;
}
