using Hollin;

namespace Orrery.Console;

/// <summary>Shows headings, running text, damage numbers, many scripts, tags and icons.</summary>
static class GalleryTexts
{
    static readonly TextStyle plain = new() { Size = 1.5f, Color = Color.Hex("0D1B26") };

    static readonly string[] icons =
    [
        "CardsPlaying",
        "Castle",
        "SailBoat",
        "Storefront",
        "Podium",
        "Lighthouse",
        "SwordCross",
        "Cog",
        "ExitRun",
        "ArrowUpBold",
    ];

    public static void Fill(float z) =>
        GalleryShelf.Fill(
            z,
            (
                "Heading",
                static at =>
                    Add(
                        "Long Ebb",
                        at,
                        new TextStyle
                        {
                            Family = FontFamily.Heading,
                            Size = 3f,
                            Weight = 700,
                            Color = Color.Hex("F8EEDC"),
                            Outline = 0.25f,
                            OutlineColor = Color.Hex("0D1B26"),
                        }
                    )
            ),
            ("Numbers of one size at any zoom", AddNumbers),
            ("Scripts", static at => Add("Ελλάδα Мир かな\nعربي עברית 한국어", at, plain)),
            ("Tags", static at => Add("<b>Bold</b>, <i>slanted</i>, 2<sup>nd</sup>,\n<color=#1B5FC0>coloured</color>, <size=70%>small</size>", at, plain)),
            ("Icons", static at => Add(string.Concat(icons.Select(static (name, i) => $"<icon={name}>{(i == 4 ? "\n" : " ")}")), at, plain))
        );

    static void AddNumbers(float3 at)
    {
        Add("+15", at - float3.right * 4f, Number("8DF5CF", 24));
        Add("86", at, Number("FFC25E", 38));
        Add("42", at + float3.right * 4f, Number("FF6B57", 28));
    }

    static TextStyle Number(string color, float pixels) =>
        new()
        {
            Size = pixels,
            Weight = 900,
            Color = Color.Hex(color),
            Outline = 5f,
            OutlineColor = Color.Hex("0D1B26"),
        };

    static void Add(string text, float3 at, TextStyle style) =>
        new Sceneprop(text) { position = at }.Add<TextRenderer>(t => (t.text, t.style, t.isSizedForScreen) = (text, style, style.Size > 10f));
}
