namespace Orrery.Gameplay;

public struct InputMaskPriority : IStructComponent
{
    public int value;
}
