namespace Hollin.Screens;

/// <summary>The colours of a button's face, of its lower edge and of its content.</summary>
public sealed record ButtonStyle(Color Top, Color Bottom, Color Lip, Color Text)
{
    /// <summary>For the main action: at most one on a screen.</summary>
    public static readonly ButtonStyle Main = Of("FFD883", "F2A43A", "A8661F", "3A1F0C");

    public static readonly ButtonStyle Plain = Of("2F6C78", "1F4F5C", "0E2B36", "F8EEDC");
    public static readonly ButtonStyle Confirm = Of("6FE3A8", "2FA57C", "17614A", "06251B");
    public static readonly ButtonStyle Danger = Of("FF8A76", "D2493A", "7A231B", "FFF4EC");
    public static readonly ButtonStyle Off = Of("55666C", "46565C", "2C383D", "A3B0B3");

    static ButtonStyle Of(string top, string bottom, string lip, string text) => new(Color.Hex(top), Color.Hex(bottom), Color.Hex(lip), Color.Hex(text));
}
