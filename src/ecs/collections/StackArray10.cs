using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Up to 10 values inside a component, with which they are copied. All 10 can be read and written, whatever the length is.</summary>
public struct StackArray10<T>
    where T : struct
{
    public const int MAX_LENGTH = 10;

    [InlineArray(MAX_LENGTH)]
    struct A10
    {
        T p0;
    }

    A10 arr;
    int length;

    public StackArray10(int length)
    {
        Resize(length);
    }

    public readonly int Length => length;

    /// <summary>For an index above 9, reads return the default value and writes are ignored.</summary>
    public T this[int index]
    {
        readonly get => (uint)index < MAX_LENGTH ? arr[index] : default;
        set
        {
            if ((uint)index < MAX_LENGTH)
                arr[index] = value;
        }
    }

    public void Resize(int newLength) => length = Math.Min(newLength, MAX_LENGTH);
}
