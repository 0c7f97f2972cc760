namespace Orrery.Gameplay;

public enum ActionType
{
    MoveNext,

    /// <summary>Skips the remaining actions of this run.</summary>
    Break,
}
