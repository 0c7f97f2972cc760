using System.Text.Json;

namespace Hollin;

/// <summary>
/// The texts of a table in one language, by key. The file name up to the first dot is the table's name, so several files can belong to one table:
/// <c>texts/en/Default.shop.json</c>.
/// </summary>
public sealed class StringTable : ConfigAsset
{
    internal readonly Dictionary<string, string> entries = new(StringComparer.Ordinal);

    internal static StringTable Read(DataNode node, AssetReader reader)
    {
        var table = new StringTable();
        if (node.kind != JsonValueKind.Object)
            reader.Fault(node, $"Expected an object of keys and texts, found {node.description}.");
        foreach (var (key, text) in node.fields)
        {
            if (text.kind != JsonValueKind.String)
                reader.Fault(text, $"The text of \"{key}\" must stand in quotation marks.");
            else if (!table.entries.TryAdd(key, text.text))
                reader.Fault(text, $"\"{key}\" is given twice. Remove one.");
        }
        return table;
    }
}
