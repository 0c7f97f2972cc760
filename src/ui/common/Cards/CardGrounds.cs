using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>
/// What all cards of a rarity share, painted once for each size. PERF: a card takes 0.25 ms in place of 0.6, and a
/// collection that is sorted paints forty at once.
/// </summary>
static class CardGrounds
{
    // How far shadow and rim reach over the card, as drawn.
    const float reach = 30;

    const int most = 60;

    static readonly Dictionary<(int kind, float pixelsPerDrawn), Picture> painted = [];
    static IPainting? paintedWith;

    /// <param name="kind">A rarity, or below 0 for something else that looks the same on all cards.</param>
    /// <param name="scale">Units for each unit as drawn; the painter has it already.</param>
    public static void Paint(IPainter painter, int kind, float scale, Action<IPainter> paint)
    {
        float pixels = scale * ScreenStack.current.PixelsPerUnit;
        int margin = (int)MathF.Ceiling(reach * pixels);
        var ground = Find(kind, pixels, margin, paint);
        painter.Draw(ground, new Rect(-margin / pixels, -margin / pixels, ground.Width / pixels, ground.Height / pixels));
    }

    static Picture Find(int kind, float pixels, int margin, Action<IPainter> paint)
    {
        var painting = Engine.current.painting;
        if (paintedWith != painting || painted.Count >= most)
        {
            foreach (var old in painted.Values)
                old.Dispose();
            painted.Clear();
            paintedWith = painting;
        }
        if (painted.TryGetValue((kind, pixels), out var ground))
            return ground;
        int width = (int)MathF.Ceiling(CardFace.DrawnSize.x * pixels) + margin * 2, height = (int)MathF.Ceiling(CardFace.DrawnSize.y * pixels) + margin * 2;
        using var surface = painting.CreateSurface(width, height);
        paint(surface.Begin(new int2(-margin, -margin), pixels, width, height));
        return painted[(kind, pixels)] = new Picture(width, height, System.Runtime.InteropServices.MemoryMarshal.AsBytes(surface.Pixels).ToArray());
    }
}
