namespace Orrery.Gameplay;

public struct DropData : IStructComponent
{
    /// <summary>Mana in the box.</summary>
    public int manaValue;
}
