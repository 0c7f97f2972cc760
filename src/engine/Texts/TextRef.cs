using System.Text.Json;

namespace Hollin;

/// <summary>
/// Points at a text of the string tables. In files it is "Key" for the table "Default", or "Table:Key". Shown as a
/// string, it gives the text in the selected language, never an error.
/// </summary>
public sealed record TextRef(string key, string table = TextRef.defaultTable)
{
    public const string defaultTable = "Default";

    /// <summary>Shown when no table has the key; without it the key itself is.</summary>
    public string? fallback { get; init; }

    /// <summary>Take the places of {0}, {1} and so on. May be references themselves.</summary>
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
