namespace Hollin.Screens;

/// <summary>A part with a button that leaves the screen. Escape does what that button does.</summary>
public interface IWayBack
{
    void GoBack();
}
