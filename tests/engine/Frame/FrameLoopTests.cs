namespace Hollin.Tests;

public sealed class FrameLoopTests : IDisposable
{
    readonly Engine engine = new();

    public void Dispose() => engine.Dispose();

    [Fact]
    public void AwaitingCodeContinuesInTheUpdatePhaseInTheOrderItBecameReady()
    {
        var order = new List<string>();
        async Task Walk(string name)
        {
            await engine.frame.NextFrame();
            order.Add($"{name} {engine.time.frameCount}");
            await Task.Run(() => { });
            await engine.frame.Delay(1);
            order.Add($"{name} late, on main: {engine.frame.isMainThread}");
        }
        using var hook = engine.frame.On(FramePhase.Update, () => order.Add("update"));
        var both = Task.WhenAll(Walk("a"), Walk("b"));
        engine.RunFrame(0.1f);
        Assert.Equal(["a 1", "b 1", "update"], order);
        engine.RunUntil(both, 0.3f);
        Assert.Equal(2, order.Count(o => o.EndsWith("on main: True")));
    }

    [Fact]
    public void AHookThatEndsItselfOrFailsDoesNotDisturbTheOthers()
    {
        int calls = 0;
        IDisposable? once = null;
        once = engine.frame.On(FramePhase.Update, () => once!.Dispose());
        engine.frame.On(FramePhase.Update, () => throw new InvalidOperationException("expected by the test"));
        engine.frame.On(FramePhase.Update, () => calls++);
        engine.RunFrame(0);
        engine.RunFrame(0);
        Assert.Equal((2, 2), (calls, LoggedErrors.Take().Count));
    }

    [Fact]
    public void WaitsEndCancelledWithTheirTokenAndWithTheEngine()
    {
        using var source = new CancellationTokenSource();
        bool isCleanedUp = false;
        async Task Wait()
        {
            try
            {
                await engine.frame.WaitUntil(() => false);
            }
            finally
            {
                isCleanedUp = true;
            }
        }
        var byToken = engine.frame.WaitUntil(() => false, source.Token);
        var byEngine = Wait();
        source.Cancel();
        engine.RunFrame(0);
        Assert.True(byToken.IsCanceled);
        engine.Dispose();
        Assert.True(byEngine.IsCanceled && isCleanedUp);
    }

    [Fact]
    public void TheEndOfAFrameComesAfterItsDrawing()
    {
        var order = new List<string>();
        async Task Wait()
        {
            await engine.frame.EndOfFrame();
            order.Add($"end of {engine.time.frameCount}");
        }
        using var hook = engine.frame.On(FramePhase.Draw, () => order.Add("draw"));
        _ = Wait();
        engine.RunFrame(0);
        Assert.Equal(["draw", "end of 1"], order);
    }

    [Fact]
    public void AnEndlessChainOfYieldsDoesNotStopTheFrame()
    {
        async Task Spin()
        {
            while (engine.time.frameCount < 3)
                await Task.Yield();
        }
        var spin = Spin();
        engine.RunUntil(spin);
        Assert.Equal(3, engine.time.frameCount);
    }

    [Fact]
    public void WorkersResultsAfterTheEndAreDropped()
    {
        engine.frame.Dispose();
        bool hasRun = false;
        engine.frame.Post(() => hasRun = true);
        engine.Dispose();
        Assert.False(hasRun);
    }
}
