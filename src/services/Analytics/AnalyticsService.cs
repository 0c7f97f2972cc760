namespace Loam.Analytics;

/// <summary>Takes events to one place outside. Called on the main thread; slow work goes elsewhere.</summary>
public abstract class AnalyticsService
{
    public virtual void OnConstruct() { }

    public virtual void OnDeconstruct() { }

    /// <summary>Whether it works on this system. Otherwise it is never constructed.</summary>
    public virtual bool IsSupported() => true;

    public virtual bool IsConnected() => true;

    public virtual void AddEvent<T>(T data)
        where T : IDataRead { }

    public virtual void SetUserId(string userId) { }

    public virtual void OnApplicationPause(bool paused) { }

    public virtual void OnApplicationQuit() { }
}
