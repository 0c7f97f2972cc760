namespace Orrery.Gameplay;

/// <summary>An activation of a perk, on an entity that lasts for one tick. The entity's other components are the perk's actions.</summary>
public struct PerkActivateEvent : IStructComponent
{
    /// <summary>The entity that activated the perk: a bullet, hit or unit.</summary>
    public Entity triggerEntity;
    public Entity sourceUnit;
    public Entity targetUnit;
}
