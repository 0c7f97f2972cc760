using Loam.ECS;

namespace Orrery.Gameplay;

public struct AutoDestroyOnAttack : IStructComponent
{
    /// <summary>The unit goes after so many attacks.</summary>
    public int value;
}

public struct AutoDestroyOnAttackCounter : IStructComponent
{
    /// <summary>Attacks so far.</summary>
    public int value;
}

/// <summary>What a unit's death pays.</summary>
public struct OnUnitDestroyMana : IStructComponent
{
    /// <summary>Mana for the player who hit it last.</summary>
    public int valueToHitter;

    /// <summary>Mana for its owner.</summary>
    public int valueToLoser;
}
