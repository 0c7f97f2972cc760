using System.Text;
using System.Text.Json;

namespace Hollin;

/// <summary>A value of a content file, with its line number.</summary>
public sealed class DataNode
{
    static readonly JsonReaderOptions options = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };
    static readonly byte[] byteOrderMark = [0xEF, 0xBB, 0xBF];

    public required JsonValueKind kind { get; init; }

    /// <summary>The first line is 1.</summary>
    public required int line { get; init; }

    /// <summary>The content of a string, or the digits of a number. Otherwise empty.</summary>
    public string text { get; private init; } = "";

    /// <summary>The members of an object, in the order of the file.</summary>
    public IReadOnlyList<(string name, DataNode value)> fields { get; private init; } = [];

    /// <summary>The elements of a list.</summary>
    public IReadOnlyList<DataNode> items { get; private init; } = [];

    /// <summary>The member with this name, or null.</summary>
    public DataNode? this[string name]
    {
        get
        {
            foreach (var (fieldName, value) in fields)
                if (fieldName == name)
                    return value;
            return null;
        }
    }

    /// <summary>The value as error messages describe it.</summary>
    public string description =>
        kind switch
        {
            JsonValueKind.Object => "an object",
            JsonValueKind.Array => "a list",
            JsonValueKind.String => $"\"{text}\"",
            JsonValueKind.Null => "null",
            _ => text,
        };

    /// <summary>A copy of the object without some of its members, for code that reads those differently.</summary>
    public DataNode Without(params string[] names) =>
        new()
        {
            kind = kind,
            line = line,
            text = text,
            items = items,
            fields = [.. fields.Where(field => !names.Contains(field.name))],
        };

    /// <param name="file">Only used in the message of the <see cref="AssetException"/> that invalid text throws.</param>
    public static DataNode Parse(ReadOnlySpan<byte> utf8, string file)
    {
        if (utf8.StartsWith(byteOrderMark))
            utf8 = utf8[byteOrderMark.Length..];
        try
        {
            var reader = new Utf8JsonReader(utf8, options);
            var lines = new LineCounter();
            reader.Read();
            var root = ReadValue(ref reader, utf8, ref lines);
            reader.Read();
            return root;
        }
        catch (JsonException e)
        {
            string reason = e.Message.Split(" LineNumber:")[0];
            throw new AssetException($"{file}:{(e.LineNumber ?? 0) + 1}: {reason}");
        }
    }

    public static DataNode Parse(string text, string file) => Parse(Encoding.UTF8.GetBytes(text), file);

    internal static DataNode Of(JsonValueKind kind, int line, string text) =>
        new()
        {
            kind = kind,
            line = line,
            text = text,
        };

    static DataNode ReadValue(ref Utf8JsonReader reader, ReadOnlySpan<byte> utf8, ref LineCounter lines)
    {
        int line = lines.At(reader.TokenStartIndex, utf8);
        switch (reader.TokenType)
        {
            case JsonTokenType.StartObject:
                var fields = new List<(string, DataNode)>();
                while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
                {
                    string name = reader.GetString()!;
                    reader.Read();
                    fields.Add((name, ReadValue(ref reader, utf8, ref lines)));
                }
                return new DataNode
                {
                    kind = JsonValueKind.Object,
                    line = line,
                    fields = fields,
                };
            case JsonTokenType.StartArray:
                var items = new List<DataNode>();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                    items.Add(ReadValue(ref reader, utf8, ref lines));
                return new DataNode
                {
                    kind = JsonValueKind.Array,
                    line = line,
                    items = items,
                };
            case JsonTokenType.String:
                return new DataNode
                {
                    kind = JsonValueKind.String,
                    line = line,
                    text = reader.GetString()!,
                };
            case JsonTokenType.Number:
                return new DataNode
                {
                    kind = JsonValueKind.Number,
                    line = line,
                    text = Encoding.ASCII.GetString(reader.ValueSpan),
                };
            case JsonTokenType.True:
                return new DataNode
                {
                    kind = JsonValueKind.True,
                    line = line,
                    text = "true",
                };
            case JsonTokenType.False:
                return new DataNode
                {
                    kind = JsonValueKind.False,
                    line = line,
                    text = "false",
                };
            default:
                return new DataNode { kind = JsonValueKind.Null, line = line };
        }
    }

    struct LineCounter()
    {
        int position,
            line = 1;

        public int At(long index, ReadOnlySpan<byte> utf8)
        {
            line += utf8[position..(int)index].Count((byte)'\n');
            position = (int)index;
            return line;
        }
    }
}
