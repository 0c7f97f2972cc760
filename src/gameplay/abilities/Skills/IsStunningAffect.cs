namespace Orrery.Gameplay;

/// <summary>In templates of those who can be stunned. They must be able to move and to attack: both come back afterwards.</summary>
public struct IsStunningAffect : IStructComponent;
