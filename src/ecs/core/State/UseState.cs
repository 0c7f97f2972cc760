namespace Loam.ECS;

/// <summary>
/// Makes another state the current world's for the length of a <c>using</c>, so that component reads see it. Nothing
/// changes when there is no state to use.
/// </summary>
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
