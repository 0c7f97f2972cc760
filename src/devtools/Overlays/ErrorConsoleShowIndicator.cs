using Hollin;

namespace Orrery.Console;

/// <summary>A red box in the corner. It means that an exception is in the console.</summary>
public sealed class ErrorConsoleShowIndicator : Overlay
{
    public float size = 50f;
    public bool show;

    protected override void Draw(QuadBatch quads)
    {
        if (show)
            quads.Add(null, new Rect(0, 0, size, size), new Rect(0, 0, 1, 1), new Color(1, 0, 0));
    }
}
