using System.Diagnostics;
using Hollin;

namespace Loam.ECS;

/// <summary>Finds objects that should be gone. Track them when they are let go, and list them after a clean-up.</summary>
public static class WeakRef
{
    const int mostReported = 100;

    sealed record WeakItem(WeakReference reference, Type type, string stack);

    static readonly List<WeakItem> items = [];

    /// <summary>Remembers the object, without keeping it, and who called.</summary>
    public static void Track(object released) => items.Add(new WeakItem(new WeakReference(released), released.GetType(), new StackTrace(1).ToString()));

    /// <summary>Collects garbage and logs every tracked object that is still there, 100 at most.</summary>
    public static void List()
    {
        for (int i = 0; i < 3; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        // Each has the stack of its own that matters.
        using var plain = new NoStackTrace(LogTypeFlags.Log);
        items.RemoveAll(static item => !item.reference.IsAlive);
        foreach (var item in items.Take(mostReported))
            if (item.reference.Target is { } target)
                Log.Info($"{item.type.Name}: {target} ({System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(target)})\n{item.stack}");
    }
}
