using System.Text.RegularExpressions;

namespace Orrery.Benchmarks.Faults;

/// <param name="Part">Which of the command's words runs it.</param>
/// <param name="Play">Gives what happened, and fails with a <see cref="FaultException"/>.</param>
/// <param name="ChangesContent">The place needs a new copy afterwards.</param>
/// <param name="IsLong">Runs only when it is asked for.</param>
sealed partial record Trial(string Part, string Name, Func<Place, string> Play, bool ChangesContent = false, bool IsLong = false)
{
    const string copy = "Use the copy";

    /// <summary>Either the player is on the main screen with all that he had, or he reads which file is at fault and what to do.</summary>
    /// <param name="file">Its name, or what else must be in the sentence.</param>
    /// <param name="mayLose">What he had can't be there any more, but he is still the same player.</param>
    public static string ExpectGoodEnd(StartedGame game, Holdings before, string file, bool mayLose = false)
    {
        bool hasArrived = game.Reaches("MainScreen");
        if (!hasArrived && game.Read[^1].Contains(copy, StringComparison.Ordinal))
        {
            game.Order($"press {copy}");
            hasArrived = game.Reaches("MainScreen");
        }
        string read = string.Join(" / ", game.Read);
        if (hasArrived)
        {
            var changes = before.ChangesTo(game.AskHoldings());
            game.Close();
            if (changes.Exists(change => !mayLose || change.StartsWith("player ", StringComparison.Ordinal)))
                throw new FaultException($"the player has not what he had: {string.Join(", ", changes.Take(4))}. {read}");
            return read.Length > 0 ? $"main screen, after: {read}" : "main screen";
        }
        if (!read.Contains(file, StringComparison.Ordinal) || !Remedy().IsMatch(read))
            throw new FaultException($"no sentence names {file} and a remedy: {read}");
        if (ForDevelopers().IsMatch(read))
            throw new FaultException($"the player reads what is for developers: {read}");
        return read;
    }

    [GeneratedRegex("Mend|install|Move the file|Free some space|--data|Start that one")]
    private static partial Regex Remedy();

    [GeneratedRegex(@"Exception\b|\bat \w+\.")]
    private static partial Regex ForDevelopers();
}
