namespace Orrery.Gameplay;

/// <summary>The id of a unit type. The last three digits are the same for all rarities of a unit. The thousands determine the rarity.</summary>
public readonly struct UnitType(int id) : IEquatable<UnitType>, IComparable<UnitType>
{
    public static readonly UnitType None = new(0);
    public static readonly UnitType MainBase = new(1);
    public static readonly UnitType Mine = new(1007);
    public static readonly UnitType BuildingDestroyed = new(1009);

    /// <summary>The ruin of a mine. It looks the same as that of any other building.</summary>
    public static readonly UnitType BuildingDestroyedMine = new(1009);

    public readonly int id = id;

    public static implicit operator int(UnitType type) => type.id;

    public static implicit operator UnitType(int id) => new(id);

    public static bool operator ==(UnitType a, UnitType b) => a.id == b.id;

    public static bool operator !=(UnitType a, UnitType b) => a.id != b.id;

    public bool Equals(UnitType other) => id == other.id;

    public override bool Equals(object? other) => other is UnitType type && id == type.id;

    public override int GetHashCode() => id;

    public int CompareTo(UnitType other) => id.CompareTo(other.id);

    public override string ToString() => $"Unit Id: {id}";
}
