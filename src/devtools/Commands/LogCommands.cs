using Hollin;
using Hollin.Screens;

namespace Orrery.Console;

/// <summary>Finds the code that wrote a line of the log.</summary>
public sealed class LogCommands : ConsoleModule
{
    public override string Alias => "log";
    public override string Help => "The log that the game writes where it was started";

    [ConsoleCommand("Writes below each line of a kind, such as warning, which code it comes from; with off no longer.")]
    public static void Stacks(LogType type, bool on = true) => Log.SetStackTraceMode(type, on ? StackTraceMode.Full : StackTraceMode.None);
}
