namespace Orrery.Gameplay;

public static class PlayerExt
{
    /// <summary>Returns the index of the player's data in the states of the triggers; 0 for no player.</summary>
    public static int GetIndex(in Entity player) => player.IsEmpty() ? 0 : player.Read<PlayerId>().id + 1;
}
