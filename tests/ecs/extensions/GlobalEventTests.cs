using Xunit;

namespace Loam.ECS.Tests;

public sealed class GlobalEventTests : IDisposable
{
    readonly List<string> heard = [];

    public void Dispose() => GlobalEvent.ResetCache();

    GlobalEvent Make(uint id, params GlobalEvent[] others)
    {
        var made = new GlobalEvent { id = id, callOthers = others };
        made.Subscribe((in Entity entity) => heard.Add($"{id}:{entity.id}/{entity.generation}"));
        return made;
    }

    [Fact]
    public void EachPairIsRaisedOnceAndChainedEventsFirst()
    {
        var test = new TestWorld();
        var chained = Make(2);
        var shot = Make(1, chained);
        // These two differ although id and generation give the same hash.
        shot.Execute(new Entity(4, 3));
        shot.Execute(new Entity(5, 2));
        shot.Execute(new Entity(4, 3));
        chained.Execute(new Entity(9, 1));
        Assert.True(chained.Cancel(new Entity(9, 1)));
        Assert.False(chained.Cancel(new Entity(9, 1)));
        Assert.Empty(heard);
        test.world.LateUpdate(0.1f);
        Assert.Equal(["2:4/3", "1:4/3", "2:5/2", "1:5/2"], heard);
        test.world.LateUpdate(0.1f);
        Assert.Equal(4, heard.Count);
        test.Dispose();
    }

    [Fact]
    public void AFailingSubscriberDoesNotStopOthers()
    {
        var first = Make(1);
        var second = Make(2);
        using var test = new TestWorld(() =>
            new StepSystem(world =>
            {
                if (world.GetCurrentTick() != 0)
                    return;
                first.Execute(world.sharedEntity, GlobalEventType.Logic);
                second.Execute(world.sharedEntity, GlobalEventType.Logic);
            })
        );
        first.Subscribe((in Entity _) => throw new InvalidOperationException("subscriber"));
        test.world.SetFromToTicks(0, 3);
        test.world.UpdateLogic(0f);
        Assert.Single(LoggedErrors.Take(), error => error.Contains("subscriber"));
        Assert.Equal(["1:0/1", "2:0/1"], heard);
    }

    [Fact]
    public void ASubscriberMayEndTheWorld()
    {
        var over = Make(1);
        var test = new TestWorld();
        over.Subscribe((in Entity _) => test.Dispose());
        over.Execute();
        Make(2).Execute();
        test.world.LateUpdate(0.1f);
        Assert.Equal(["1:0/0"], heard);
    }

    [Fact]
    public void SubscribersAreCalledOnceWhenReleasedCopiesTakeTurns()
    {
        using var test = new TestWorld();
        GlobalEvent[] copies = [Make(1), new() { id = 1 }];
        foreach (var copy in copies)
            copy.Destroy();
        foreach (var copy in (GlobalEvent[])[.. copies, .. copies])
            copy.Run(Entity.Empty);
        Assert.Equal(4, heard.Count);
    }
}
