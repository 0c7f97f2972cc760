using System.CommandLine;
using System.CommandLine.Parsing;
using Hollin;

namespace Backend.Hosting;

/// <summary>Tells in a sentence what is wrong with what somebody has typed, without all the help around it.</summary>
public static class TypedCommand
{
    public static bool IsRight(ParseResult typed)
    {
        if (typed.Errors.Count == 0)
            return true;
        // What follows an unknown word is mostly its value.
        string? unknown = typed.UnmatchedTokens.Count > 0 ? typed.UnmatchedTokens[0] : null;
        foreach (
            string fault in unknown == null ? typed.Errors.Select(Explain).Distinct() : [$"There is no {unknown}.{Spelling.Hint(unknown, KnownTo(typed))}"]
        )
            Console.Error.WriteLine(fault);
        Console.Error.WriteLine("--help lists what there is.");
        return false;
    }

    /// <summary>For validators, which see the value before it is known to be a number: null when it is none.</summary>
    public static int? NumberOf(OptionResult option) => option.Tokens is [var word] && int.TryParse(word.Value, out int number) ? number : null;

    static IEnumerable<string> KnownTo(ParseResult typed)
    {
        var command = typed.CommandResult.Command;
        var inherited = typed.RootCommandResult.Command.Options.Where(static option => option.Recursive);
        return command.Subcommands.Select(static known => known.Name).Concat(command.Options.Concat(inherited).Select(static option => option.Name));
    }

    static string Explain(ParseError fault)
    {
        var (name, type, words) = fault.SymbolResult switch
        {
            OptionResult option => (option.Option.Name, option.Option.ValueType, option.Tokens),
            ArgumentResult argument => ($"<{argument.Argument.Name}>", argument.Argument.ValueType, argument.Tokens),
            _ => ("", typeof(string), []),
        };
        return words is [var word] && !CanBe(type, word.Value) ? $"{name} wants a number, not \"{word.Value}\"." : fault.Message;
    }

    static bool CanBe(Type type, string word) => type == typeof(int) ? int.TryParse(word, out _) : type != typeof(long) || long.TryParse(word, out _);
}
