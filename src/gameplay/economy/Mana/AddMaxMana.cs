namespace Orrery.Gameplay;

public struct AddMaxMana : IStructComponent
{
    /// <summary>An active building increases its owner's maximum mana by this value.</summary>
    public int value;
}
