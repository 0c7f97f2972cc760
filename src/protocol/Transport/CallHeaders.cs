using System.Text;

namespace Cindermoor.Interop.Transport;

/// <summary>
/// The headers or trailers of a call on a WebSocket: one "name: value" on each line, in UTF-8. ":path" is the path of the request, ":status" the HTTP
/// status of the response.
/// </summary>
public sealed class CallHeaders : List<KeyValuePair<string, string>>
{
    public const string Path = ":path";
    public const string Status = ":status";

    public const int MaxBytes = 32 * 1024;

    public void Add(string name, string value) => Add(new KeyValuePair<string, string>(name, value));

    public string? Find(string name)
    {
        foreach (var (key, value) in this)
            if (key == name)
                return value;
        return null;
    }

    internal byte[] Encode()
    {
        var text = new StringBuilder();
        foreach (var (name, value) in this)
            text.Append(name).Append(": ").Append(value).Append('\n');
        return Encoding.UTF8.GetBytes(text.ToString());
    }

    /// <exception cref="CallFormatException">A line has no name, or contains other characters than printable ASCII.</exception>
    internal static CallHeaders Decode(ReadOnlySpan<byte> bytes)
    {
        var headers = new CallHeaders();
        foreach (var line in Encoding.UTF8.GetString(bytes).AsSpan().EnumerateLines())
        {
            if (line.IsEmpty)
                continue;
            int colon = line[1..].IndexOf(": ", StringComparison.Ordinal) + 1;
            if (colon < 1 || line.ContainsAnyExceptInRange(' ', '~'))
                throw new CallFormatException("A header is malformed.");
            headers.Add(line[..colon].ToString(), line[(colon + 2)..].ToString());
        }
        return headers;
    }
}
