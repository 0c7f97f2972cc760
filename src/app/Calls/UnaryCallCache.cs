using System.Collections.Concurrent;

namespace Orrery.App;

/// <summary>Answers that came ahead of their calls, such as the parts of one large answer. Any thread.</summary>
public static class UnaryCallCache
{
    internal static readonly ConcurrentBag<Action> slots = [];

    /// <summary>Forgets all: before each load and at logout, or the next account would get the last one's answers.</summary>
    public static void Clear()
    {
        foreach (var clear in slots)
            clear();
    }
}

/// <summary>One answer of this type. Only the calls that <see cref="CallsCache"/> lists ask for it.</summary>
public static class UnaryCallCache<T>
    where T : class
{
    static readonly Lock turn = new();
    static T? responseCache;
    static bool clearOnCall;

    static UnaryCallCache() => UnaryCallCache.slots.Add(static () => SetCache(null, false));

    /// <param name="clearOnCall">The answer is handed out once.</param>
    public static void SetCache(T? response, bool clearOnCall)
    {
        lock (turn)
            (responseCache, UnaryCallCache<T>.clearOnCall) = (response, clearOnCall);
    }

    public static T? GetCache()
    {
        lock (turn)
        {
            var response = responseCache;
            if (clearOnCall)
                (responseCache, clearOnCall) = (null, false);
            return response;
        }
    }
}
