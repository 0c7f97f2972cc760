namespace Orrery;

/// <summary>How players on other machines come to the server that this game plays on.</summary>
public interface IServerDoor
{
    /// <summary>With which they join; null as long as only this machine reaches the server.</summary>
    Uri? address { get; }

    /// <summary>With which other games on this machine join; null as long as no server runs.</summary>
    Uri? addressHere { get; }

    /// <summary>Lets them in. The server starts anew for it, so the game has to be reloaded at once.</summary>
    void Open();
}
