using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Up to 20 values inside a component, copied with it. All 20 can be read and written whatever the length says.</summary>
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

    /// <summary>Outside the 20 values, reads give the default value and writes do nothing.</summary>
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
