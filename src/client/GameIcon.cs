using Hollin;

namespace Client;

/// <summary>The picture in the task bar: a wave on the sea's colours.</summary>
static class GameIcon
{
    const int size = 64;

    public static Picture Paint(IPainting painting)
    {
        using var surface = painting.CreateSurface(size, size);
        var painter = surface.Begin(int2.zero, 1f, size, size);
        var all = new Rect(0, 0, size, size);
        painter.Fill(all.Inflate(-2), Brush.Down(all, Color.Hex("57D6C6"), Color.Hex("1B4250")), 14);
        painter.Icon("Waves", all.Inflate(-9), Color.Hex("F8EEDC"));
        return new Picture(size, size, System.Runtime.InteropServices.MemoryMarshal.AsBytes(surface.Pixels).ToArray());
    }
}
