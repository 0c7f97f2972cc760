using Hollin;
using Hollin.Look;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Places of the world as pictures for cards and panels, kept for the whole run. One is drawn in a frame. Main thread only.</summary>
public static class PlacePictures
{
    static Engine? drawnFor;
    static readonly Dictionary<(PlaceShot, int2), Picture> drawn = [];
    static Task last = Task.CompletedTask;

    /// <param name="size">In units of the canvas.</param>
    /// <returns>Nothing without a window.</returns>
    public static async Task<Picture?> Load(PlaceShot shot, float2 size)
    {
        var engine = Engine.current;
        if (engine.gpu is HeadlessGpu)
            return null;
        var pixels = new int2((int)(size.x * ScreenStack.current.PixelsPerUnit), (int)(size.y * ScreenStack.current.PixelsPerUnit));
        if (drawnFor != engine)
            (drawnFor, last) = (engine, Task.CompletedTask);
        // One after the other, whoever asks.
        var before = last;
        var turn = new TaskCompletionSource();
        last = turn.Task;
        try
        {
            await before;
            if (drawn.TryGetValue((shot, pixels), out var known))
                return known;
            await engine.frame.NextFrame();
            using var place = new Backdrop(shot.Diorama, pixels, shot.Hour, shot.Centre, shot.HalfHeight, shot.Blur);
            return drawn[(shot, pixels)] = place.ReadPicture();
        }
        finally
        {
            turn.SetResult();
        }
    }
}
