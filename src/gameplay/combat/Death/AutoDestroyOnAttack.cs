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
