namespace Orrery.Meta;

/// <summary>
/// One part of what the player has and does outside of battles. It lives as long as the program and is loaded again
/// for each login.
/// </summary>
public interface IMetagameService
{
    /// <summary>Fetches the state and starts listening. All services before this one in <see cref="Metagame"/> are loaded.</summary>
    Task OnGameLoad();

    /// <summary>Ends timers and subscriptions. Also called after a load that failed half-way.</summary>
    Task OnGameUnload();

    /// <summary>Once a second, also while the game is paused.</summary>
    /// <param name="tick">Counts from 0 after each load.</param>
    void Tick(long tick);
}
