namespace Orrery.Gameplay;

/// <summary>A unit type that is referred to by its key in a game-design table, so that designers can change the type.</summary>
public struct GDUnitType : IEquatable<GDUnitType>
{
    /// <summary>Finds a key in the table with this number; null if it doesn't exist. Set when the tables are loaded.</summary>
    public static Func<int, string, UnitType?> find = static (_, _) => null;

    public string key;

    /// <summary>Number of the table.</summary>
    public int index;

    UnitType runtimeValue;
    bool runtimeValueSet;

    /// <summary>Returns no type if none of the tables contain the key.</summary>
    public UnitType Get()
    {
        if (!runtimeValueSet && find(index, key) is { } found)
            Set(found);
        return runtimeValueSet ? runtimeValue : UnitType.None;
    }

    public void Set(UnitType value) => (runtimeValue, runtimeValueSet) = (value, true);

    public static implicit operator UnitType(GDUnitType type) => type.Get();

    public static bool operator ==(GDUnitType a, GDUnitType b) => a.Equals(b);

    public static bool operator !=(GDUnitType a, GDUnitType b) => !a.Equals(b);

    public bool Equals(GDUnitType other) => Get() == other.Get();

    public override bool Equals(object? other) => other is GDUnitType type && Equals(type);

    public override int GetHashCode() => Get().GetHashCode();
}
