namespace Orrery.Gameplay;

/// <summary>Methods for a player's team, cards, mana and building restrictions.</summary>
public static partial class PlayerUtils
{
    /// <summary>The team from whose side the battle is displayed. Only for views; the simulation must not use it.</summary>
    public static int activePlayerTeamId;

    /// <summary>Returns 0 without a player.</summary>
    public static uint GetTeam(in Entity player) => player.IsAlive() ? player.Read<Team>().id : 0u;
}
