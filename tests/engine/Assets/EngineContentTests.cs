using Hollin.Look;

namespace Hollin.Tests;

public sealed class EngineContentTests
{
    [Fact]
    public void TheEnginesOwnContentHasNoFaults()
    {
        using var engine = new Engine();
        engine.assets.types.AddFile<LookConfig>("look/look");
        engine.assets.types.AddFolder<EffectAsset>("look/effects");
        Assert.NotEmpty(engine.sounds.names);
        Assert.Empty(engine.texts.Check());
        Assert.Empty(engine.assets.CheckAll("look", "models", "sounds", "texts"));
    }
}
