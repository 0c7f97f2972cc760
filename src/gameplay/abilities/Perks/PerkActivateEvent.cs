namespace Orrery.Gameplay;

/// <summary>On an entity of one tick: a perk acts. What it does stands beside it.</summary>
public struct PerkActivateEvent : IStructComponent
{
    /// <summary>What has caused it: a bullet, a hit, or a unit.</summary>
    public Entity triggerEntity;
    public Entity sourceUnit;
    public Entity targetUnit;
}
