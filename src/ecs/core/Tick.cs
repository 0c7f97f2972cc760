namespace Loam.ECS;

/// <summary>The number of a simulation step. Converts implicitly to and from integers.</summary>
public struct Tick(long value) : IEquatable<Tick>, IComparable<Tick>, IComparable
{
    public static readonly Tick Zero = new(0);
    public static readonly Tick One = new(1);
    public static readonly Tick Invalid = new(-1);
    public static readonly Tick MinValue = new(0);
    public static readonly Tick MaxValue = new(long.MaxValue);

    public long v = value;

    public static Tick operator +(Tick a, Tick b) => new(a.v + b.v);

    public static Tick operator -(Tick a, Tick b) => new(a.v - b.v);

    public static Tick operator *(Tick a, Tick b) => new(a.v * b.v);

    public static Tick operator /(Tick a, Tick b) => new(a.v / b.v);

    public static Tick operator %(Tick a, Tick b) => new(a.v % b.v);

    // Numbers convert to ticks implicitly. Without these operators, a tick length in seconds would be truncated before the multiplication.
    public static float operator *(Tick a, float b) => a.v * b;

    public static float operator *(float a, Tick b) => a * b.v;

    public static double operator *(Tick a, double b) => a.v * b;

    public static double operator *(double a, Tick b) => a * b.v;

    public static float operator /(Tick a, float b) => a.v / b;

    public static double operator /(Tick a, double b) => a.v / b;

    // Keeps products with integers as ticks.
    public static Tick operator *(Tick a, int b) => new(a.v * b);

    public static Tick operator *(int a, Tick b) => new(a * b.v);

    public static Tick operator *(Tick a, uint b) => new(a.v * b);

    public static Tick operator *(uint a, Tick b) => new(a * b.v);

    public static Tick operator *(Tick a, long b) => new(a.v * b);

    public static Tick operator *(long a, Tick b) => new(a * b.v);

    public static Tick operator /(Tick a, int b) => new(a.v / b);

    public static Tick operator /(Tick a, uint b) => new(a.v / b);

    public static Tick operator /(Tick a, long b) => new(a.v / b);

    public static bool operator <(Tick a, Tick b) => a.v < b.v;

    public static bool operator >(Tick a, Tick b) => a.v > b.v;

    public static bool operator <=(Tick a, Tick b) => a.v <= b.v;

    public static bool operator >=(Tick a, Tick b) => a.v >= b.v;

    public static bool operator ==(Tick a, Tick b) => a.v == b.v;

    public static bool operator !=(Tick a, Tick b) => a.v != b.v;

    public static implicit operator Tick(long value) => new(value);

    public static implicit operator Tick(int value) => new(value);

    public static implicit operator Tick(uint value) => new(value);

    public static implicit operator Tick(ulong value) => new((long)value);

    public static implicit operator Tick(double value) => new(double.IsPositiveInfinity(value) ? long.MinValue : (long)value);

    public static implicit operator Tick(float value) => (double)value;

    public static implicit operator long(Tick tick) => tick.v;

    public static implicit operator int(Tick tick) => (int)tick.v;

    public static implicit operator uint(Tick tick) => (uint)tick.v;

    public static implicit operator double(Tick tick) => tick.v;

    public static implicit operator float(Tick tick) => tick.v;

    public readonly bool Equals(Tick other) => v == other.v;

    public override readonly bool Equals(object? other) => other is Tick tick && Equals(tick);

    public override readonly int GetHashCode() => (int)v ^ (int)(v >> 32);

    public readonly int CompareTo(Tick other) => v.CompareTo(other.v);

    readonly int IComparable.CompareTo(object? other) => throw new AllocationException();

    public override readonly string ToString() => v.ToString();
}
