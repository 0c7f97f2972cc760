namespace Orrery.Gameplay;

/// <summary>The unit can be stunned. Only for units that can move and attack, since the end of a stun enables both.</summary>
public struct IsStunningAffect : IStructComponent;
