namespace Orrery.Gameplay;

/// <summary>The skill harms the unit that has it.</summary>
public struct IsDebuffSkill : IStructComponent;
