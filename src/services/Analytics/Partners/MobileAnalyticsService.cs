using System.Globalization;
using Hollin;

namespace Loam.Analytics;

/// <summary>The functions of the phones' analytics library.</summary>
public interface IMobileAnalytics
{
    /// <returns>Null if all dependencies are there, otherwise what is wrong.</returns>
    Task<string?> CheckDependencies();

    void SetUserId(string userId);

    /// <param name="values">Integers, doubles and strings.</param>
    void LogEvent(string name, params (string name, object value)[] values);
}

public sealed class MobileAnalyticsService(IMobileAnalytics library) : AnalyticsService
{
    bool isInitialized;

    public override void OnConstruct() => Start().Forget();

    public override void OnDeconstruct() => isInitialized = false;

    public override bool IsConnected() => isInitialized;

    public override void SetUserId(string userId)
    {
        if (isInitialized)
            library.SetUserId(userId);
    }

    public override void AddEvent<T>(T data)
    {
        if (isInitialized)
            library.LogEvent(
                data.GetName(),
                [.. (data.GetDictionary() ?? new Dictionary<string, object>()).Select(static entry => (entry.Key, Convert(entry.Value)))]
            );
    }

    async Task Start()
    {
        string? trouble = await library.CheckDependencies();
        isInitialized = trouble == null;
        if (trouble != null)
            Log.Error($"The phone's analytics cannot start: {trouble}");
    }

    static object Convert(object value)
    {
        string text = System.Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
        return int.TryParse(text, CultureInfo.InvariantCulture, out int whole) ? whole
            : double.TryParse(text, CultureInfo.InvariantCulture, out double number) ? number
            : text;
    }
}
