namespace Orrery.Tests.Maps;

public sealed class BrokenMapTests
{
    [Theory]
    [InlineData("maps/duel.json", "\"cards/altar\"", "\"cards/alter\"", "There is no DataConfig \"cards/alter\"")]
    [InlineData("battle/features.json", "\"cards/altar\", ", "", "The map places a unit of type 1008")]
    [InlineData(
        "battle/features.json",
        "\"views/map\"",
        "\"views/mop\"",
        "There is no Tessform \"views/mop\" (looked for content/views/mop). Did you mean \"views/map\"?"
    )]
    [InlineData("units/templates/unit.json", "\"views/unit\"", "\"views/unti\"", "There is no Tessform \"views/unti\"")]
    public void ABrokenBattleEndsWithAMessageAndTheNextOneStarts(string file, string right, string wrong, string message)
    {
        string whole = new Hollin.Assets().folder;
        using var content = new ChangedContent(whole);
        content.Replace(file, right, wrong);
        using var battle = TestBattle.StartBroken(folder: content.folder);
        Assert.Contains(message, battle.failure);
        Assert.Contains(LoggedErrors.Take(), error => error.Contains(message));

        content.Write(file, File.ReadAllText(Path.Combine(whole, file)));
        battle.StartAgain();
        battle.Run(5);
    }
}
