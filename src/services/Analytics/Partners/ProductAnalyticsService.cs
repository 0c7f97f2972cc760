namespace Loam.Analytics;

/// <summary>The functions of the product-analytics library.</summary>
public interface IProductAnalytics
{
    bool writesLog { set; }
    void Initialize(string apiKey);
    void LogEvent(string name, IReadOnlyDictionary<string, object>? values);
}

/// <param name="isDeveloperBuild">Lets the library write a log.</param>
public sealed class ProductAnalyticsService(IProductAnalytics library, string apiKey, bool isDeveloperBuild) : AnalyticsService
{
    public override void OnConstruct()
    {
        library.writesLog = isDeveloperBuild;
        library.Initialize(apiKey);
    }

    public override void AddEvent<T>(T data) => library.LogEvent(data.GetName(), data.GetDictionary());
}
