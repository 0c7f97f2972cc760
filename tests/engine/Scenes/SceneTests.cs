namespace Hollin.Tests;

public sealed class SceneTests : IDisposable
{
    static readonly List<string> log = [];
    readonly Engine engine = new();

    public SceneTests() => log.Clear();

    public void Dispose() => engine.Dispose();

    public class Recorder : Scenescript
    {
        public Action<string>? on;

        void Note(string step)
        {
            log.Add($"{prop.name}.{step}");
            on?.Invoke(step);
        }

        protected override void OnCreated() => Note("created");

        protected override void OnEnabled() => Note("enabled");

        protected override void OnStart() => Note("start");

        protected override void OnUpdate(float delta) => Note("update");

        protected override void OnLateUpdate(float delta) => Note("late");

        protected override void OnDisabled() => Note("disabled");

        protected override void OnDestroyed() => Note("destroyed");
    }

    public sealed class Quiet : Scenescript;

    [Fact]
    public void AScriptMadeWhileOthersUpdateStartsBeforeItsFirstUpdate()
    {
        Sceneprop? late = null;
        new Sceneprop("a").Add<Recorder>(r =>
            r.on = step =>
            {
                if (step == "update" && late == null)
                    (late = new Sceneprop("b")).Add<Recorder>();
            }
        );
        engine.RunFrame(0);
        engine.RunFrame(0);
        Assert.Equal(["b.created", "b.enabled", "b.start", "b.update", "b.late"], log.Where(l => l[0] == 'b'));
    }

    [Theory]
    [InlineData("disabled")]
    [InlineData("destroyed")]
    public void DestroyingFromInsideADestructionEndsEachScriptOnce(string when)
    {
        var parent = new Sceneprop("p");
        var child = new Sceneprop("c", parent);
        var other = new Sceneprop("o", parent);
        foreach (var prop in new[] { parent, child, other })
            prop.Add<Recorder>(r =>
                r.on = step =>
                {
                    if (step != when)
                        return;
                    other.DestroyNow();
                    child.DestroyNow();
                    parent.DestroyNow();
                }
            );
        parent.DestroyNow();
        Assert.Equal(["c.destroyed", "o.destroyed", "p.destroyed"], log.Where(l => l.EndsWith("destroyed")).Order());
        Assert.Equal(3, log.Count(l => l.EndsWith("disabled")));
        Assert.False(parent.IsAlive() || child.IsAlive() || other.IsAlive());
        Assert.Empty(engine.scenes.activeScene.roots);
    }

    [Fact]
    public void AScriptTakenOffWhileTheObjectGoesToSleepLeavesNoneRunning()
    {
        var prop = new Sceneprop("a");
        var first = prop.Add<Quiet>();
        prop.Add<Recorder>(r =>
            r.on = step =>
            {
                if (step == "disabled")
                    first.Remove();
            }
        );
        prop.Add<Recorder>();
        prop.SetActive(false);
        log.Clear();
        engine.RunFrame(0);
        Assert.Empty(log);
    }

    [Fact]
    public void LookUpsFollowTheOrderOfCreationAndSkipDestroyedObjects()
    {
        var props = Enumerable.Range(0, 5).Select(i => new Sceneprop($"{i}")).ToArray();
        foreach (var prop in props.Reverse())
            prop.Add<Quiet>();
        props[3].Add<Recorder>();
        props[0].DestroyNow();
        props[1].SetActive(false);
        Assert.Same(props[2], engine.scenes.FindFirst<Quiet>()!.prop);
        var found = new List<Scenescript>();
        engine.scenes.CollectAll(found);
        Assert.Equal(["2", "3", "3", "4"], found.Select(s => s.prop.name));
        Assert.Equal(["1", "2", "3", "4"], engine.scenes.activeScene.roots.Select(p => p.name));
    }

    [Fact]
    public void APrototypeAndItsChildrenStandInNoScene()
    {
        var template = new Tessform("tree", static prop => new Sceneprop("leaf", prop).Add<Quiet>());
        Assert.Same(template.prototype, template.prototype.GetInChildren<Quiet>()!.prop.parent);
        Assert.Null(engine.scenes.FindFirst<Quiet>());
        template.Instantiate();
        Assert.Equal("tree", engine.scenes.FindFirst<Quiet>()!.prop.parent!.name);
    }

    [Fact]
    public void ACancelledSceneLoadLeavesNothingBehind()
    {
        var gate = new TaskCompletionSource();
        engine.scenes.Register(
            "slow",
            async _ =>
            {
                new Sceneprop("early").Add<Quiet>();
                await gate.Task;
                new Sceneprop("late").Add<Quiet>();
            }
        );
        engine.scenes.Register("quick", _ => new Sceneprop("quick").Add<Quiet>());
        var slow = engine.scenes.LoadSingle("slow");
        engine.RunUntil(engine.scenes.LoadSingle("quick"));
        gate.SetResult();
        engine.RunFrame(0);
        Assert.True(slow.IsCanceled);
        Assert.Equal("quick", Assert.Single(Assert.Single(engine.scenes.loadedScenes).roots).name);
    }

    [Fact]
    public void AScriptMayLoadAnotherSceneAndSurvivorsKeepRunning()
    {
        engine.scenes.Register("next", _ => { });
        var keeper = new Sceneprop("keeper");
        keeper.Add<Recorder>();
        keeper.SurviveSceneLoads();
        var old = new Sceneprop("old");
        Task? load = null;
        old.Add<Recorder>(r => r.on = step => load ??= step == "update" ? engine.scenes.LoadSingle("next") : null);
        new Sceneprop("after").Add<Recorder>();
        engine.RunFrame(0);
        engine.RunUntil(load!);
        Assert.False(old.IsAlive());
        Assert.DoesNotContain("after.update", log);
        Assert.Equal("keeper.late", log[^1]);
    }

    [Fact]
    public void ASteadySceneAllocatesNothingAndThousandsOfObjectsGoQuickly()
    {
        var parent = new Sceneprop("parent");
        var all = Enumerable.Range(0, 20_000).Select(_ => new Sceneprop("x", parent)).ToArray();
        foreach (var prop in all)
            prop.Add<Mover>();
        engine.RunFrame(0.1f);
        Allocations.AssertNone(() => engine.RunFrame(0.1f));
        // Processor time, so that a crowded machine changes nothing.
        var start = Environment.CpuUsage.TotalTime;
        foreach (var prop in all)
            prop.Destroy();
        engine.RunFrame(0.1f);
        // A search through all the others for each one takes seconds.
        Assert.InRange((Environment.CpuUsage.TotalTime - start).TotalMilliseconds, 0, 500);
        Assert.Empty(parent.children);
    }

    public sealed class Mover : Scenescript
    {
        protected override void OnUpdate(float delta) => prop.localPosition += new float3(delta, 0, 0);
    }
}
