namespace Loam.ECS;

/// <summary>Calls the clean-up of a component without boxing it, for code that only knows that it is a struct.</summary>
abstract class DisposableCalls<T>
    where T : struct
{
    public abstract void Dispose(ref MemoryAllocator allocator, ref T value);
    public abstract void Replace(ref MemoryAllocator allocator, ref T value, in T other);
    public abstract void Copy(ref MemoryAllocator allocator, ref T value, in T other);

    /// <summary>Null for types that don't own memory.</summary>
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
