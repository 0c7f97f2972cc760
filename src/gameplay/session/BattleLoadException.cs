namespace Orrery.Gameplay;

/// <summary>The battle cannot begin. The message is for the player; the inner exception says why.</summary>
public sealed class BattleLoadException(string message, Exception? cause = null) : Exception(message, cause);
