namespace Orrery.Gameplay;

/// <summary>
/// A direct line to the other player. Until it stands, and when it breaks, everything takes the way over the server; nothing
/// is lost between the two.
/// </summary>
public interface IPeerLink : ITransporter, IDisposable
{
    bool isDirect { get; }

    /// <summary>Seconds one way.</summary>
    double latency { get; }

    /// <summary>Tries for so many seconds, beside the battle.</summary>
    Task Connect(float seconds);
}
