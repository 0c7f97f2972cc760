using Hollin;

namespace Orrery.Console;

/// <summary>A row of the gallery: objects side by side, each with its name below.</summary>
static class GalleryShelf
{
    const float width = 98f;

    static readonly TextStyle title = new() { Size = 22, Color = Color.Hex("0D1B26") };

    public static void Fill(float z, params (string name, Action<float3> add)[] exhibits)
    {
        float step = width / exhibits.Length;
        for (int i = 0; i < exhibits.Length; i++)
        {
            var at = new float3((i + 0.5f) * step - width / 2f, 0f, z);
            new Sceneprop($"Title of {exhibits[i].name}") { position = at - float3.forward * 4.6f }.Add<TextRenderer>(t =>
                (t.text, t.style, t.isSizedForScreen) = (exhibits[i].name, title, true)
            );
            exhibits[i].add(at);
        }
    }
}
