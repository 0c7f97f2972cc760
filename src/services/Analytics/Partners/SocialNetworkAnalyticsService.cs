namespace Loam.Analytics;

/// <summary>The functions of the social network's library.</summary>
public interface ISocialNetwork
{
    bool isInitialized { get; }
    void Initialize();
    void LogEvent(string name, IReadOnlyDictionary<string, object>? values);
}

public sealed class SocialNetworkAnalyticsService(ISocialNetwork library) : AnalyticsService
{
    public override void OnConstruct()
    {
        if (!library.isInitialized)
            library.Initialize();
    }

    public override bool IsConnected() => library.isInitialized;

    public override void AddEvent<T>(T data)
    {
        if (IsConnected())
            library.LogEvent(data.GetName(), data.GetDictionary());
    }
}
