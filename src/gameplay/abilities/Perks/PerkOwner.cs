namespace Orrery.Gameplay;

public struct PerkOwner : IStructComponent
{
    /// <summary>The unit whose perk it is.</summary>
    public Entity owner;
}
