using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Loam.ECS.Collections.LowLevel;

namespace Loam.ECS;

/// <summary>Compares values field by field, and arrays in the memory of both states element by element.</summary>
sealed class ValueComparison(State a, State b)
{
    static readonly MethodInfo compareArrays = typeof(ValueComparison).GetMethod(
        nameof(FindDifferenceOfArrays),
        BindingFlags.Instance | BindingFlags.NonPublic
    )!;

    public string? FindDifference(object? x, object? y)
    {
        if (x == null || y == null || x.GetType() != y.GetType() || x is string || !x.GetType().IsValueType || x.GetType().IsPrimitive || x.GetType().IsEnum)
            return HasSameBits(x, y) ? null : StateComparison.Describe("", x, y);
        var type = x.GetType();
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(MemArrayAllocator<>))
            return (string?)compareArrays.MakeGenericMethod(type.GenericTypeArguments).Invoke(this, [x, y]);
        foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            if (FindDifference(field.GetValue(x), field.GetValue(y)) is { } difference)
                return $".{field.Name}{difference}";
        return null;
    }

    // Compares bits, because Equals treats 0 and -0 as equal, which can hide the cause of a desync.
    static bool HasSameBits(object? x, object? y) =>
        (x, y) switch
        {
            (float f, float g) => BitConverter.SingleToInt32Bits(f) == BitConverter.SingleToInt32Bits(g),
            (double f, double g) => BitConverter.DoubleToInt64Bits(f) == BitConverter.DoubleToInt64Bits(g),
            _ => Equals(x, y),
        };

    string? FindDifferenceOfArrays<T>(MemArrayAllocator<T> x, MemArrayAllocator<T> y)
        where T : struct
    {
        if (x.Length != y.Length)
            return StateComparison.Describe(".Length", x.Length, y.Length);
        if (Items<T>.arePlain && BytesOf(x, a).SequenceEqual(BytesOf(y, b)))
            return null;
        for (int i = 0; i < x.Length; i++)
            if (FindDifference(x[a.allocator, i], y[b.allocator, i]) is { } difference)
                return $"[{i}]{difference}";
        return null;
    }

    static ReadOnlySpan<byte> BytesOf<T>(MemArrayAllocator<T> array, State state)
        where T : struct
    {
        var items = array.AsSpan(in state.allocator);
        return MemoryMarshal.CreateReadOnlySpan(ref Unsafe.As<T, byte>(ref MemoryMarshal.GetReference(items)), items.Length * Unsafe.SizeOf<T>());
    }

    // PERF: elements with equal bytes are equal, so their fields needn't be compared. Without this, comparing battles took twice as long.
    static class Items<T>
    {
        /// <summary>The type contains no arrays, which are at different positions in the other state.</summary>
        public static readonly bool arePlain = !RuntimeHelpers.IsReferenceOrContainsReferences<T>() && !HoldsArrays(typeof(T));

        static bool HoldsArrays(Type type) =>
            type.IsGenericType && type.GetGenericTypeDefinition() == typeof(MemArrayAllocator<>)
            || type is { IsValueType: true, IsPrimitive: false, IsEnum: false }
                && Array.Exists(
                    type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic),
                    static field => HoldsArrays(field.FieldType)
                );
    }
}
