using System.Diagnostics;
using System.Runtime.CompilerServices;
using Hollin;

namespace Loam.ECS;

/// <summary>Finds objects that should have been released. Track them when they are released, and list them after a clean-up.</summary>
public static class WeakRef
{
    const int maxReported = 100,
        rounds = 3;

    sealed record WeakItem(WeakReference reference, Type type, string stack);

    static readonly List<WeakItem> items = [];

    /// <summary>Remembers the object without keeping it alive.</summary>
    /// <param name="stack">The code that has released it. By default, the calling code.</param>
    public static void Track(object released, string? stack = null) =>
        items.Add(new WeakItem(new WeakReference(released), released.GetType(), stack ?? new StackTrace(1).ToString()));

    /// <summary>Collects garbage and logs every tracked object that still exists, up to 100.</summary>
    /// <returns>Number of these objects.</returns>
    public static int List()
    {
        Collect();
        // Assets live as long as their owners, and can keep other objects alive.
        Engine.current.assets.FreeUnused();
        Collect();
        items.RemoveAll(static item => !item.reference.IsAlive);
        // Each line contains the stack trace that matters.
        using var plain = new NoStackTrace(LogTypeFlags.Log);
        foreach (var item in items.Take(maxReported))
            if (item.reference.Target is { } target)
                Log.Info($"{item.type.Name}: {target} ({NumberOf(target)})\n{item.stack}");
        return items.Count;
    }

    static void Collect()
    {
        for (int i = 0; i < rounds; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
    }

    static int NumberOf(object target) => target is Sceneprop prop ? prop.instanceId : RuntimeHelpers.GetHashCode(target);
}
