using Hollin;

namespace Orrery.Console;

/// <summary>Headings, running text, numbers as they fly up from a hit, many scripts, tags and icons.</summary>
static class GalleryTexts
{
    static readonly TextStyle plain = new() { Size = 0.8f, Color = Color.Hex("0D1B26") };

    public static void Fill()
    {
        Add("The Long Ebb", new float3(-13f, 0f, -8f), new TextStyle { Family = FontFamily.Heading, Size = 1.6f, Weight = 700, Color = Color.Hex("F8EEDC"), Outline = 0.12f, OutlineColor = Color.Hex("0D1B26") });
        Add("+15", new float3(-6f, 0f, -8f), Number("8DF5CF", 24));
        Add("86", new float3(-3.5f, 0f, -8f), Number("FFC25E", 38));
        Add("42", new float3(-1f, 0f, -8f), Number("FF6B57", 28));
        Add("Crème Ελλάδα Мир\nعربي עברית 漢字 かな 한국어", new float3(5f, 0f, -8f), plain);
        Add("<b>Bold</b>, <i>slanted</i>, 2<sup>nd</sup>,\n<color=#2E8BFF>coloured</color> <icon=Castle> <icon=SwordCross>", new float3(14f, 0f, -8f), plain);
    }

    static TextStyle Number(string color, float pixels) => new() { Size = pixels, Weight = 900, Color = Color.Hex(color), Outline = 5f, OutlineColor = Color.Hex("0D1B26") };

    static void Add(string text, float3 at, TextStyle style)
        => new Sceneprop(text) { position = at }.Add<TextRenderer>(t => (t.text, t.style, t.isSizedForScreen) = (text, style, style.Size > 10f));
}
