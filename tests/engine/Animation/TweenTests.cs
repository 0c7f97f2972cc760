namespace Hollin.Tests;

public sealed class TweenTests : IDisposable
{
    readonly Engine engine = new();
    readonly List<string> log = [];

    public void Dispose() => engine.Dispose();

    Tween Start(Tween tween, string name = "t")
    {
        tween.update = v => log.Add(FormattableString.Invariant($"{name} {v:0.##}"));
        tween.complete = () => log.Add($"{name} done");
        tween.cancel = () => log.Add($"{name} cancelled");
        return engine.tweens.Start(tween);
    }

    [Fact]
    public void ATweenWaitsRunsAndEndsExactlyAtItsEnd()
    {
        Start(
            new Tween
            {
                from = 2,
                to = 4,
                seconds = 1,
                delay = 0.5f,
            }
        );
        foreach (float delta in new[] { 0.25f, 0.5f, 0.5f, 5f, 1f })
            engine.RunFrame(delta);
        Assert.Equal(["t 2.5", "t 3.5", "t 4", "t done"], log);
    }

    [Fact]
    public void AReflectingLoopCanContinueAnother()
    {
        var first = Start(new Tween { loop = true, reflect = true });
        engine.RunFrame(1.25f);
        engine.tweens.StopSilently("nothing");
        Assert.Equal((0.75f, -1), (first.progress, first.direction));
        log.Clear();
        Start(
            new Tween
            {
                loop = true,
                reflect = true,
                progress = first.progress,
                direction = first.direction,
            },
            "u"
        );
        engine.RunFrame(0.5f);
        engine.RunFrame(0.5f);
        engine.RunFrame(4f);
        Assert.Equal(["u 0.75", "u 0.25", "u 0.25", "u 0.25"], log.Where(l => l[0] == 'u'));
    }

    [Fact]
    public void TagsStopCompleteOrSilenceTheirTweens()
    {
        foreach (string tag in new[] { "stop", "complete", "silence" })
            Start(new Tween { tag = tag }, tag);
        var prop = new Sceneprop("gone");
        Start(new Tween { tag = prop }, "prop");
        log.Clear();
        engine.tweens.Stop("stop");
        engine.tweens.Complete("complete");
        engine.tweens.StopSilently("silence");
        prop.DestroyNow();
        engine.RunFrame(0.5f);
        Assert.Equal(["stop cancelled", "complete 1", "complete done"], log);
        Assert.False(engine.tweens.IsRunning("stop"));
    }

    [Fact]
    public void RunningTweensAllocateNothingAndMayBeStoppedAndStartedFromInside()
    {
        float sum = 0;
        for (int i = 0; i < 100; i++)
            engine.tweens.Start(
                new Tween
                {
                    loop = true,
                    ease = Ease.OutBack,
                    update = v => sum += v,
                }
            );
        engine.RunFrame(0.1f);
        Allocations.AssertNone(() => engine.RunFrame(0.1f));
        engine.tweens.Start(
            new Tween
            {
                tag = this,
                seconds = 0,
                update = v => engine.tweens.Stop(this),
                cancel = () => Start(new Tween { seconds = 0 }),
            }
        );
        engine.RunFrame(0.1f);
        Assert.Equal(["t 0", "t 1", "t done"], log);
    }
}
