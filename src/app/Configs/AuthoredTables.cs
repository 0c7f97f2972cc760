using System.Text.RegularExpressions;
using Google.Protobuf;

namespace Orrery.App;

/// <summary>The server's tables as they were written, for whoever plays without a server. They need a running engine.</summary>
public static partial class AuthoredTables
{
    /// <param name="name">Of the file in <c>content/backend</c>.</param>
    public static T Read<T>(string name)
        where T : IMessage<T>, new() =>
        // The files write amounts of tokens as words where the messages hold bytes. Nobody here needs them.
        JsonParser.Default.Parse<T>(TokenAmount().Replace(File.ReadAllText(Path.Combine(Engine.current.assets.folder, "backend", name + ".json")), "\"\""));

    /// <inheritdoc cref="UnitsConfigExtensions.GetFighters"/>
    public static int[] ReadFighters() => Read<UnitsConfigProto>("units").GetFighters();

    [GeneratedRegex("\"[0-9.]+ tokens?\"")]
    private static partial Regex TokenAmount();
}
