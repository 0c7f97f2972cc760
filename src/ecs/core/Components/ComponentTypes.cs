using System.Reflection;
using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>What the framework knows about component type <typeparamref name="T"/>. The same for all worlds of the process.</summary>
public static class AllComponentTypes<T>
    where T : struct
{
    /// <summary>Index of the type's storage in every state. Types are numbered in the order in which they are first named.</summary>
    public static readonly int typeId = ComponentTypesRegistry.Add<T>();

    // Known before any code runs that uses them, so that the compiler drops the branches of the other kinds.
    internal static readonly ComponentType<T> type = (ComponentType<T>)ComponentTypesRegistry.Get(typeId);
    public static readonly bool isTag = type.isTag;
    public static readonly bool isDisposable = type.isDisposable;

    public static bool isVersioned => type.isVersioned;
    public static bool isOneShot => type.isOneShot;
}

/// <summary>All component types of the process by number and by runtime type.</summary>
public static class ComponentTypesRegistry
{
    /// <summary>Room in each state's table of storages.</summary>
    public const int maxTypes = 1024;

    /// <summary>Bytes that a component may have.</summary>
    internal const int largestSize = 1 << 16;

    static readonly ComponentType?[] types = new ComponentType?[maxTypes];
    static readonly Dictionary<Type, int> ids = [];
    static readonly Lock gate = new();

    /// <summary>A bit for each type; the second without those that go with the tick.</summary>
    internal static readonly ulong[] all = new ulong[maxTypes / 64],
        lasting = new ulong[maxTypes / 64];

    static Assembly[] closed = [];
    static string remedy = "";

    public static int count { get; private set; }

    /// <summary>
    /// All component types of these assemblies have their number now. One that is named later would get a number by chance,
    /// another one on each peer, so it throws from then on.
    /// </summary>
    /// <param name="remedy">What the author of a forgotten type has to do.</param>
    public static void Close(string remedy, params Assembly[] assemblies) => (ComponentTypesRegistry.remedy, closed) = (remedy, assemblies);

    public static ComponentType Get(int typeId) => types[typeId]!;

    /// <summary>The number of a type that has been registered before.</summary>
    public static bool TryGetId(Type type, out int typeId)
    {
        lock (gate)
            return ids.TryGetValue(type, out typeId);
    }

    /// <summary>The number of a type that is known only at run time; registers it when necessary.</summary>
    public static ComponentType Get(Type type)
    {
        if (!TryGetId(type, out int typeId))
        {
            RuntimeHelpers.RunClassConstructor(typeof(AllComponentTypes<>).MakeGenericType(type).TypeHandle);
            TryGetId(type, out typeId);
        }
        return Get(typeId);
    }

    internal static int Add<T>()
        where T : struct
    {
        lock (gate)
        {
            if (ids.TryGetValue(typeof(T), out int known))
                return known;
            if (Array.IndexOf(closed, typeof(T).Assembly) >= 0)
                throw new InvalidOperationException($"The component {typeof(T)} is not registered. {remedy}");
            if (count == maxTypes)
                throw new InvalidOperationException(
                    $"{typeof(T)} is component type number {maxTypes + 1}. Raise {nameof(ComponentTypesRegistry)}.{nameof(maxTypes)}."
                );
            int typeId = count;
            types[typeId] = new ComponentType<T>(typeId);
            if (types[typeId]!.size > largestSize)
                throw new InvalidOperationException(
                    $"{typeof(T)} has {types[typeId]!.size} bytes; a component has {largestSize} at most. Keep long lists in the state's memory."
                );
            ids.Add(typeof(T), typeId);
            all[typeId >> 6] |= 1ul << typeId;
            if (!types[typeId]!.isOneShot)
                lasting[typeId >> 6] |= 1ul << typeId;
            count++;
            return typeId;
        }
    }
}
