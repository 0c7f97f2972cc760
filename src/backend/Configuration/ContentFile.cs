using System.Globalization;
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
            throw new ContentException([$"{name}.json{LineOf(fault.Message, json)}: {fault.Message}"]);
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

    [GeneratedRegex("\"([0-9.]+) tokens?\"")]
    private static partial Regex TokenAmount();
}
