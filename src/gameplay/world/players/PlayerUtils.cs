namespace Orrery.Gameplay;

/// <summary>A player's team, cards, mana and building rules.</summary>
public static partial class PlayerUtils
{
    /// <summary>The team whose view this screen shows. For views only; never part of the simulation.</summary>
    public static int activePlayerTeamId;

    /// <summary>0 for nobody.</summary>
    public static uint GetTeam(in Entity player) => player.IsAlive() ? player.Read<Team>().id : 0u;
}
