using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Up to 20 values inside a component, with which they are copied. All 20 can be read and written, whatever the length is.</summary>
public struct StackArray20<T>
    where T : struct
{
    public const int MAX_LENGTH = 20;

    [InlineArray(MAX_LENGTH)]
    struct A20
    {
        T p0;
    }

    A20 arr;
    int length;

    public StackArray20(int length)
    {
        Resize(length);
    }

    public readonly int Length => length;

    /// <summary>For an index above 19, reads return the default value and writes are ignored.</summary>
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
