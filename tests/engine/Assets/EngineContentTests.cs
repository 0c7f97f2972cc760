namespace Hollin.Tests;

public sealed class EngineContentTests
{
    [Fact]
    public void TheEnginesOwnContentHasNoFaults()
    {
        using var engine = new Engine();
        Assert.NotEmpty(engine.sounds.names);
        Assert.Empty(engine.texts.Check());
        Assert.Empty(engine.assets.CheckAll("models", "sounds", "texts"));
    }
}
