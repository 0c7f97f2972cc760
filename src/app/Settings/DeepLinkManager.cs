using Loam.Analytics;

namespace Orrery.App;

/// <summary>Remembers the address that opened the game, and reports it.</summary>
[DontDestroySingleton]
public sealed class DeepLinkManager : SceneSingleton<DeepLinkManager>
{
    public string deeplinkURL { get; private set; } = "[none]";

    public void Initialize()
    {
        if (!string.IsNullOrEmpty(Engine.current.program.link))
            OnDeepLinkActivated(Engine.current.program.link);
    }

    protected override void OnCreated() => Engine.current.program.LinkOpened += OnDeepLinkActivated;

    protected override void OnDestroyed() => Engine.current.program.LinkOpened -= OnDeepLinkActivated;

    void OnDeepLinkActivated(string url)
    {
        Analytics.AddEvent(Data.Default.SetName("deeplink_activated").AddData("url", url));
        deeplinkURL = url;
    }
}
