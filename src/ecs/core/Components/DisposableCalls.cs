namespace Loam.ECS;

/// <summary>Calls a component's own clean-up without boxing it, from code that knows only that it is a struct.</summary>
abstract class DisposableCalls<T>
    where T : struct
{
    public abstract void Dispose(ref MemoryAllocator allocator, ref T value);
    public abstract void Replace(ref MemoryAllocator allocator, ref T value, in T other);
    public abstract void Copy(ref MemoryAllocator allocator, ref T value, in T other);

    /// <summary>Null for types that own no memory.</summary>
    public static DisposableCalls<T>? Find() =>
        typeof(IComponentDisposable<T>).IsAssignableFrom(typeof(T))
            ? (DisposableCalls<T>)Activator.CreateInstance(typeof(DisposableCallsOf<>).MakeGenericType(typeof(T)))!
            : null;
}

sealed class DisposableCallsOf<T> : DisposableCalls<T>
    where T : struct, IComponentDisposable<T>
{
    public override void Dispose(ref MemoryAllocator allocator, ref T value) => value.OnDispose(ref allocator);

    public override void Replace(ref MemoryAllocator allocator, ref T value, in T other) => value.ReplaceWith(ref allocator, other);

    public override void Copy(ref MemoryAllocator allocator, ref T value, in T other) => value.CopyFrom(ref allocator, other);
}
