namespace Orrery.Console.Tests;

public sealed class ContentTests
{
    [Fact]
    public void EveryFileOfTheGameCanBeReadAndEveryReferenceLeadsSomewhere()
    {
        using var game = new TestGame();
        var (assets, sounds, texts) = (game.engine.assets, game.engine.sounds, game.engine.texts);
        Assert.NotEmpty(sounds.names);
        // The backend reads its own folder.
        string[] folders = [.. Directory.GetDirectories(assets.folder).Select(f => Path.GetFileName(f)).Where(f => f != "backend")];
        string[] faults = [.. texts.Check(), .. assets.CheckAll(folders)];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }
}
