namespace Orrery.Gameplay;

public struct PerkOwner : IStructComponent
{
    /// <summary>The unit that has the perk.</summary>
    public Entity owner;
}
