namespace Orrery.Gameplay;

public struct AutoDestroyOnAttack : IStructComponent
{
    /// <summary>The unit is removed after this many attacks.</summary>
    public int value;
}

public struct AutoDestroyOnAttackCounter : IStructComponent
{
    /// <summary>Number of attacks so far.</summary>
    public int value;
}
