using System.Reflection;
using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Data about component type <typeparamref name="T"/>, shared by all worlds of the process.</summary>
public static class AllComponentTypes<T>
    where T : struct
{
    /// <summary>Index of the type's storage in every state. Types are numbered in the order of their first use.</summary>
    public static readonly int typeId = ComponentTypesRegistry.Add<T>();

    // A static readonly field, so that the compiler can remove the branches for other kinds of types.
    internal static readonly ComponentType<T> type = (ComponentType<T>)ComponentTypesRegistry.Get(typeId);
    public static readonly bool isTag = type.isTag;
    public static readonly bool isDisposable = type.isDisposable;

    public static bool isVersioned => type.isVersioned;
    public static bool isOneShot => type.isOneShot;
}

/// <summary>All component types of the process, by id and by runtime type.</summary>
public static class ComponentTypesRegistry
{
    /// <summary>Size of each state's table of storages.</summary>
    public const int maxTypes = 1024;

    /// <summary>Maximum size of a component in bytes.</summary>
    internal const int maxSize = 1 << 16;

    static readonly ComponentType?[] types = new ComponentType?[maxTypes];
    static readonly Dictionary<Type, int> ids = [];
    static readonly Lock gate = new();

    /// <summary>A bit for each type. The second set excludes types that are removed at the end of the tick.</summary>
    internal static readonly ulong[] all = new ulong[maxTypes / 64],
        persistent = new ulong[maxTypes / 64];

    static Assembly[] closedAssemblies = [];
    static string registrationHint = "";

    public static int count { get; private set; }

    /// <summary>
    /// Call it when all component types of these assemblies are registered. A type that is registered later would get a different number on each peer, so
    /// this throws from then on.
    /// </summary>
    /// <param name="registrationHint">Tells the author of a forgotten type what to do.</param>
    public static void Close(string registrationHint, params Assembly[] assemblies) =>
        (ComponentTypesRegistry.registrationHint, closedAssemblies) = (registrationHint, assemblies);

    public static ComponentType Get(int typeId) => types[typeId]!;

    /// <summary>The id of a registered type.</summary>
    public static bool TryGetId(Type type, out int typeId)
    {
        lock (gate)
            return ids.TryGetValue(type, out typeId);
    }

    /// <summary>The data about a type that is only known at run time. Registers it if necessary.</summary>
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
            if (Array.IndexOf(closedAssemblies, typeof(T).Assembly) >= 0)
                throw new InvalidOperationException($"The component {typeof(T)} is not registered. {registrationHint}");
            if (count == maxTypes)
                throw new InvalidOperationException(
                    $"{typeof(T)} is component type number {maxTypes + 1}. Raise {nameof(ComponentTypesRegistry)}.{nameof(maxTypes)}."
                );
            int typeId = count;
            types[typeId] = new ComponentType<T>(typeId);
            if (types[typeId]!.size > maxSize)
                throw new InvalidOperationException(
                    $"{typeof(T)} has {types[typeId]!.size} bytes; a component has {maxSize} at most. Keep long lists in the state's memory."
                );
            ids.Add(typeof(T), typeId);
            all[typeId >> 6] |= 1ul << typeId;
            if (!types[typeId]!.isOneShot)
                persistent[typeId >> 6] |= 1ul << typeId;
            count++;
            return typeId;
        }
    }
}
