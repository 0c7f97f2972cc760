using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A press on the background closes the screen.</summary>
public sealed class BackgroundClosable(Button buttonComponent) : PartModule<Screen>
{
    bool interactableDefault = true;

    public void SetInteractable(bool state) => buttonComponent.IsInteractable = interactableDefault = state;

    protected override void OnInit()
    {
        buttonComponent.Pressed = () => Part.Hide();
        interactableDefault = true;
    }

    protected override void OnShowBegin() => buttonComponent.IsInteractable = interactableDefault;

    protected override void OnReturnToPool() => interactableDefault = true;
}

/// <summary>Marks a screen whose background does nothing.</summary>
public sealed class BackgroundLock : PartModule<Screen>;
