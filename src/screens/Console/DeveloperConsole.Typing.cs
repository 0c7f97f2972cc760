using System.Text;

namespace Hollin.Screens;

partial class DeveloperConsole
{
    /// <summary>All commands that start with the typed text, as whole lines.</summary>
    public IReadOnlyList<string> Complete(string typed)
    {
        string start = typed.TrimStart();
        if (start.Length == 0)
            return [];
        return
        [
            .. commands
                .Select(CallOf)
                .Where(line => line.Length > start.Length && line.StartsWith(start, StringComparison.OrdinalIgnoreCase))
                .Order(StringComparer.OrdinalIgnoreCase),
        ];
    }

    internal static string NameOf(ConsoleModule module) => module.Alias.Length > 0 ? module.Alias : module.GetType().Name;

    /// <summary>The command as it must be typed. The console's own commands have no module name.</summary>
    internal static string CallOf(ConsoleCommand command) => command.Module is ConsoleBasics ? command.Alias : $"{NameOf(command.Module)} {command.Name}";

    (ConsoleCommand? command, int words) Find(List<string> words)
    {
        if (words.Count > 1 && commands.Find(c => IsCalled(c.Module, words[0]) && c.IsCalled(words[1])) is { } full)
            return (full, 2);
        return (commands.Find(c => c.Module is ConsoleBasics && c.IsCalled(words[0])), 1);
    }

    /// <summary>Explains why no command was found.</summary>
    string Explain(List<string> words)
    {
        string[] names = [.. commands.Where(command => IsCalled(command.Module, words[0])).Select(static command => command.Name)];
        string typed = words.ElementAtOrDefault(1) ?? "";
        return names.Length == 0 ? $"There is no command \"{words[0]}\". \"help\" lists them all."
            : typed.Length == 0 ? $"Which command of \"{words[0]}\"?{Spelling.Hint("", names)}"
            : $"\"{words[0]}\" has no command \"{typed}\".{Spelling.Hint(typed, names)}";
    }

    static bool IsCalled(ConsoleModule module, string name) =>
        name.Equals(module.GetType().Name, StringComparison.OrdinalIgnoreCase)
        || (module.Alias.Length > 0 && name.Equals(module.Alias, StringComparison.OrdinalIgnoreCase));

    // Spaces inside quotation marks don't separate words.
    static List<string> Split(string text)
    {
        var words = new List<string>();
        var word = new StringBuilder();
        bool isQuoted = false,
            hasBegun = false;
        foreach (char c in text + ' ')
        {
            if (c == '"')
            {
                (isQuoted, hasBegun) = (!isQuoted, true);
            }
            else if (isQuoted || !char.IsWhiteSpace(c))
            {
                word.Append(c);
                hasBegun = true;
            }
            else if (hasBegun)
            {
                words.Add(word.ToString());
                word.Clear();
                hasBegun = false;
            }
        }
        return words;
    }
}
