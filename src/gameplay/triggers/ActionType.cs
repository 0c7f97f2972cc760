namespace Orrery.Gameplay;

public enum ActionType
{
    MoveNext,

    /// <summary>Ends this run of the actions.</summary>
    Break,
}
