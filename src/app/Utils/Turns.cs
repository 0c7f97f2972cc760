namespace Orrery.App;

/// <summary>
/// Lets changes follow one another. On a slow line a window can be closed and opened again before its answer has come; the second press
/// then finds what the first has left, and sees that nothing is left to do.
/// </summary>
public sealed class Turns
{
    Engine? game;
    Task last = Task.CompletedTask;

    /// <param name="change">Ends when its answer has been taken over. It may not take another turn.</param>
    public async Task<T> Take<T>(Func<Task<T>> change)
    {
        // An ended game's call may never come back.
        var before = game == Engine.current ? last : Task.CompletedTask;
        var end = new TaskCompletionSource();
        (game, last) = (Engine.current, end.Task);
        await before;
        try
        {
            return await change();
        }
        finally
        {
            end.SetResult();
        }
    }

    /// <inheritdoc cref="Take{T}"/>
    public Task Take(Func<Task> change) =>
        Take(async () =>
        {
            await change();
            return true;
        });
}
