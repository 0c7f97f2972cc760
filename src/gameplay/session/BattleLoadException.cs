namespace Orrery.Gameplay;

/// <summary>The battle can't start. The message is shown to the player, and the inner exception contains the cause.</summary>
public sealed class BattleLoadException(string message, Exception? cause = null) : Exception(message, cause);
