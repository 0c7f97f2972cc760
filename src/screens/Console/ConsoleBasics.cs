namespace Hollin.Screens;

/// <summary>The console's own commands, typed without the module's name.</summary>
sealed class ConsoleBasics : ConsoleModule
{
    [ConsoleCommand("lists the commands, or those that hold a text", Alias = "help")]
    public void List(string text = "")
    {
        foreach (var command in Console.Commands)
            if (command.Usage.Contains(text, StringComparison.OrdinalIgnoreCase))
                Console.Print(command.Help.Length > 0 ? $"{command.Usage}: {command.Help}" : command.Usage);
    }

    [ConsoleCommand("empties the list of lines", Alias = "clear")]
    public void Clear() => Console.Clear();
}
