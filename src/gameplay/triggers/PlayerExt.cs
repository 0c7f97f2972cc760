namespace Orrery.Gameplay;

public static class PlayerExt
{
    /// <summary>Where the player's records lie in the states of the triggers; 0 for nobody.</summary>
    public static int GetIndex(in Entity player) => player.IsEmpty() ? 0 : player.Read<PlayerId>().id + 1;
}
