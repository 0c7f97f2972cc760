using System.Globalization;
using System.Text.Json;
using System.Text.RegularExpressions;
using Cindermoor.Interop;
using Google.Protobuf;

namespace Backend.Configuration;

/// <summary>
/// Reads an authored file in the JSON form of its message. A token amount may be written as "2.5 tokens" where the
/// message holds its bytes.
/// </summary>
internal static partial class ContentFile
{
    public static T Read<T>(string folder, string name)
        where T : IMessage<T>, new()
    {
        string path = Path.Combine(folder, name + ".json");
        if (!File.Exists(path))
            throw new ContentException([$"{name}.json: the file is missing in {folder}"]);

        string json = TokenAmount().Replace(File.ReadAllText(path), match => Encode(match.Groups[1].Value));
        try
        {
            return JsonParser.Default.Parse<T>(json);
        }
        catch (Exception fault) when (fault is InvalidProtocolBufferException or InvalidJsonException)
        {
            throw new ContentException([FindBreak(name, json) ?? $"{name}.json{LineOf(fault.Message, json)}: {fault.Message}"]);
        }
    }

    /// <summary>Adds the line to a fault that names its file: that of the first name or number in it which the file knows.</summary>
    public static string AddLine(string folder, string fault)
    {
        if (Place().Match(fault) is not { Success: true } place || Path.Combine(folder, place.Groups[1].Value) is not { } path || !File.Exists(path))
            return fault;
        string json = File.ReadAllText(path);
        // A name or a number says more than the list in which it stands.
        foreach (Match word in Value().Matches(place.Groups[2].Value).Concat(Field().Matches(place.Groups[2].Value)))
        {
            var found = Regex.Match(json, $@"(?<![\w.]){Regex.Escape(word.Value)}(?![\w.])");
            if (found.Success)
                return $"{place.Groups[1].Value}:{json.AsSpan(0, found.Index).Count('\n') + 1}:{place.Groups[2].Value}";
        }
        return $"{place.Groups[1].Value}:1:{place.Groups[2].Value}";
    }

    // A file that is cut off or misspelt as JSON; this reader knows the line.
    static string? FindBreak(string name, string json)
    {
        try
        {
            using var whole = JsonDocument.Parse(json);
            return null;
        }
        catch (JsonException fault)
        {
            return $"{name}.json:{(fault.LineNumber ?? 0) + 1}: {fault.Message.Split(" LineNumber:")[0]}";
        }
    }

    static string Encode(string tokens)
    {
        var amount = TokenValue.FromEther(decimal.Parse(tokens, CultureInfo.InvariantCulture));
        return $"\"{Convert.ToBase64String(amount.ToByteArray())}\"";
    }

    // The reader names the field or the value at fault, but not its place.
    static string LineOf(string message, string json)
    {
        string word = message.Split([' ', '\'', '"'], StringSplitOptions.RemoveEmptyEntries).Last().TrimEnd('.');
        int at = json.IndexOf($"\"{word}\"", StringComparison.Ordinal);
        return at < 0 ? "" : $":{json.AsSpan(0, at).Count('\n') + 1}";
    }

    [GeneratedRegex(@"^([\w-]+\.json):(.*)$", RegexOptions.Singleline)]
    private static partial Regex Place();

    // Numbers that are long enough to stand for one thing.
    [GeneratedRegex(@"(?<="")[^""]+(?="")|\b\d{3,}\b")]
    private static partial Regex Value();

    [GeneratedRegex(@"\b[a-z]+[A-Z]\w*")]
    private static partial Regex Field();

    [GeneratedRegex("\"([0-9.]+) tokens?\"")]
    private static partial Regex TokenAmount();
}
