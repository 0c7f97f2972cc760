namespace Orrery.Gameplay;

/// <summary>Which parts of the battle screen react.</summary>
public struct UIStateInteractableData : IStructComponent
{
    public bool isCreated;
    public UIState value;
}
