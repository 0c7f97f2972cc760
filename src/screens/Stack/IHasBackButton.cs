namespace Hollin.Screens;

/// <summary>A part with a button that leaves the screen. Escape does the same as the button.</summary>
public interface IHasBackButton
{
    void GoBack();
}
