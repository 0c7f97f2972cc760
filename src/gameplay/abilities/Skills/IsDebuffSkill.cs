namespace Orrery.Gameplay;

/// <summary>The skill harms whoever has it.</summary>
public struct IsDebuffSkill : IStructComponent;
