namespace Orrery.Gameplay;

public struct AddMaxMana : IStructComponent
{
    /// <summary>What an active building adds to its owner's limit.</summary>
    public int value;
}
