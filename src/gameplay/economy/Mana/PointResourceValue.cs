namespace Orrery.Gameplay;

/// <summary>The place has mana for a mine. When a building is replaced, this is copied to the new one.</summary>
public struct PointResourceValue : IStructComponent
{
    /// <summary>Mana left in a mine.</summary>
    public int value;
}
