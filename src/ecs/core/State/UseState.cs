namespace Loam.ECS;

/// <summary>Makes another state current within a <c>using</c> block, so that components are read from it. Does nothing for null.</summary>
public readonly ref struct UseState : IDisposable
{
    readonly World world;
    readonly State previous;

    public UseState(State? state)
    {
        world = Worlds.current;
        previous = world.currentState!;
        if (state == null || state == previous)
            return;
        world.SwapState(state);
        state.Revalidate();
    }

    public void Dispose()
    {
        if (world.currentState == previous)
            return;
        world.SwapState(previous);
        previous.Revalidate();
    }
}
