namespace Orrery.Gameplay;

/// <summary>There is something to mine at this place. Goes from building to building.</summary>
public struct PointResourceValue : IStructComponent
{
    /// <summary>Mana left in a mine.</summary>
    public int value;
}
