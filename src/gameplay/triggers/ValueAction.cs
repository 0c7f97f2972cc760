namespace Orrery.Gameplay;

public enum ValueAction
{
    Add,
    Subtract,
    Set,
}
