namespace Hollin;

/// <summary>A host without window and browser. It records what it is asked to do, for tests.</summary>
public sealed class HeadlessHost : IHost
{
    public string clipboard { get; set; } = "";
    public CursorShape cursor { get; set; }
    public bool keepsDisplayLit { get; set; }
    public bool isFullscreen { get; set; }
    public IReadOnlyList<Resolution> resolutions { get; set; } = [new(1920, 1080, 60), new(1280, 720, 60)];
    public WindowPlace place { get; set; } = new(int2.zero, new int2(1280, 720));

    public List<Uri> openedAddresses { get; } = [];
    public List<(float strength, float seconds)> vibrations { get; } = [];

    /// <summary>The result of <see cref="SignIn"/> for each provider.</summary>
    public Dictionary<string, string> tokens { get; } = [];

    public bool Open(Uri address)
    {
        openedAddresses.Add(address);
        return true;
    }

    public void Vibrate(float strength, float seconds) => vibrations.Add((strength, seconds));

    public Task<string?> SignIn(string provider, CancellationToken cancel = default) => Task.FromResult(tokens.GetValueOrDefault(provider));
}
