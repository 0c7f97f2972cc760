using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Things to await on the main thread; tested once a frame.</summary>
public static class WaitFor
{
    /// <returns>True if a key or button was held, false after the timeout.</returns>
    public static async Task<bool> KeyDown(int timeoutMs)
    {
        var engine = Engine.current;
        double end = engine.time.now + timeoutMs / 1000.0;
        bool isHeld = false;
        await engine.frame.WaitUntil(() => (isHeld = engine.input.isAnythingHeld) || engine.time.now >= end);
        return isHeld;
    }

    public static Task Shown(Part element) => Until(() => element.State == PartState.Shown);

    public static Task Hidden(Part element) => Until(() => element.State == PartState.Hidden);

    /// <summary>Hidden, about to be, or removed.</summary>
    public static Task Closing(Part element) => Until(() => element.State >= PartState.Hiding);

    static Task Until(Func<bool> isSo) => Engine.current.frame.WaitUntil(isSo);
}
