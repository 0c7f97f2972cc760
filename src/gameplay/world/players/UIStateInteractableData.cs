namespace Orrery.Gameplay;

/// <summary>The parts of the battle screen that can be used.</summary>
public struct UIStateInteractableData : IStructComponent
{
    public bool isCreated;
    public UIState value;
}
