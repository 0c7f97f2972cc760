using System.Reflection;
using Google.Protobuf.Reflection;

namespace Cindermoor.Interop;

/// <summary>A row of an authored file, or a whole list.</summary>
/// <param name="File">Without extension.</param>
/// <param name="Key">The name of a value that identifies the row. Null in a list of plain values, such as <c>[1, 2, 4]</c>.</param>
/// <param name="Value">Null for the whole list.</param>
public readonly record struct ContentPlace(string File, string List, string? Key = null, object? Value = null)
{
    /// <summary>The value as in the file.</summary>
    public string? Text =>
        Value is Enum choice ? choice.GetType().GetField($"{choice}")?.GetCustomAttribute<OriginalNameAttribute>()?.Name
        : Value is null ? null
        : FormattableString.Invariant($"{Value}");

    public override string ToString() =>
        Value is null ? List
        : Key is null ? $"{List} {Text}"
        : $"{List}, {Key} {(Value is string ? $"\"{Text}\"" : Text)}";
}

/// <summary>An error in an authored file.</summary>
public readonly record struct ContentFault(ContentPlace Place, string Text);
