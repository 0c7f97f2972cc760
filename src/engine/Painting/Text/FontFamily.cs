namespace Hollin;

/// <summary>Names of fonts in order of preference. The first one that is installed is used.</summary>
public sealed class FontFamily(params string[] names)
{
    public IReadOnlyList<string> Names { get; } = names;

    public static readonly FontFamily Heading = new("Averia Serif GWF", "Constantia", "Georgia", "DejaVu Serif");
    public static readonly FontFamily Text = new("Lato", "Segoe UI", "Inter", "DejaVu Sans");
    public static readonly FontFamily Code = new("DejaVu Sans Mono", "Consolas", "Menlo");
}
