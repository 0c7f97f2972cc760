using Hollin;
using Loam.Taptic;

namespace Orrery.App.Tests;

public sealed class HapticsTests
{
    [Fact]
    public void ShakesOfAPatternFollowEachOther()
    {
        var host = new HeadlessHost();
        using var engine = new Engine { host = host };
        Taptic.Play(TapticType.Success);
        Assert.Equal([0.02f], host.vibrations.Select(static shake => shake.seconds));
        engine.RunFrame(0.05f);
        engine.RunFrame(0.05f);
        Assert.Equal([0.02f, 0.08f], host.vibrations.Select(static shake => shake.seconds));
    }
}
