using System.Text.Json;

namespace Hollin;

/// <summary>
/// A reference to a text of the string tables. Files use "Key" for the table "Default", or "Table:Key". Converted to a string, it is the text in the
/// selected language. This never throws.
/// </summary>
public sealed record TextRef(string key, string table = TextRef.defaultTable)
{
    public const string defaultTable = "Default";

    /// <summary>Shown if no table has the key. By default, the key itself is shown.</summary>
    public string? fallback { get; init; }

    /// <summary>The values for {0}, {1} and so on. They can be references, too.</summary>
    public object?[] arguments { get; init; } = [];

    public bool isEmpty => key.Length == 0;

    public TextRef With(params object?[] newArguments) => this with { arguments = newArguments };

    public override string ToString() => Engine.current.texts.Get(this);

    public bool Equals(TextRef? other) =>
        other != null && key == other.key && table == other.table && fallback == other.fallback && arguments.AsSpan().SequenceEqual(other.arguments);

    public override int GetHashCode() => HashCode.Combine(key, table);

    internal static TextRef Read(DataNode node)
    {
        if (node.kind != JsonValueKind.String)
            throw new FormatException($"Expected a text's key as \"Key\" or \"Table:Key\", found {node.description}.");
        int colon = node.text.IndexOf(':');
        return colon < 0 ? new TextRef(node.text) : new TextRef(node.text[(colon + 1)..], node.text[..colon]);
    }
}
