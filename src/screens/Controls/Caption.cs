namespace Hollin.Screens;

/// <summary>The text of a control: either a fixed string or a text of the string tables, which follows the selected language. Converts from both.</summary>
public readonly record struct Caption
{
    readonly string? plain;
    readonly TextRef? reference;

    Caption(string? plain, TextRef? reference) => (this.plain, this.reference) = (plain, reference);

    public bool IsEmpty => reference == null ? string.IsNullOrEmpty(plain) : reference.isEmpty && string.IsNullOrEmpty(reference.fallback);

    public static implicit operator Caption(string? text) => new(text, null);

    public static implicit operator Caption(TextRef? text) => new(null, text);

    public static implicit operator string(Caption caption) => caption.ToString();

    public override string ToString() => reference?.ToString() ?? plain ?? "";
}
