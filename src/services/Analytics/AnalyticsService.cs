namespace Loam.Analytics;

/// <summary>Sends events to one external system. Called on the main thread, so slow work belongs on another one.</summary>
public abstract class AnalyticsService
{
    public virtual void OnConstruct() { }

    public virtual void OnDeconstruct() { }

    /// <summary>Whether the service works on this system. If not, it is never constructed.</summary>
    public virtual bool IsSupported() => true;

    public virtual bool IsConnected() => true;

    public virtual void AddEvent<T>(T data)
        where T : IDataRead { }

    public virtual void SetUserId(string userId) { }

    public virtual void OnApplicationPause(bool paused) { }

    public virtual void OnApplicationQuit() { }
}
