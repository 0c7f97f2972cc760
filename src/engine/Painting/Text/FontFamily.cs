namespace Hollin;

/// <summary>Names of fonts in the order in which they are looked for; the first one that the system has is taken.</summary>
public sealed class FontFamily(params string[] names)
{
    public IReadOnlyList<string> Names { get; } = names;

    public static readonly FontFamily Heading = new("Averia Serif GWF", "Constantia", "Georgia", "DejaVu Serif");
    public static readonly FontFamily Text = new("Lato", "Segoe UI", "Inter", "DejaVu Sans");
    public static readonly FontFamily Code = new("DejaVu Sans Mono", "Consolas", "Menlo");
}
