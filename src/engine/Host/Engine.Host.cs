namespace Hollin;

public sealed partial class Engine
{
    ProgramFacts? ownFacts;
    Http? ownHttp;

    /// <summary>The window sets its own; without one, a host that only remembers.</summary>
    public IHost host { get; set; } = new HeadlessHost();

    public ProgramFacts program => ownFacts ??= new ProgramFacts(data);
    public Http http => ownHttp ??= new Http();

    /// <summary>The window ends after the frame in which this turns true.</summary>
    public bool isQuitting { get; private set; }

    /// <summary>False while the player works in another window.</summary>
    public ObservableValue<bool> hasFocus { get; } = new(true);

    /// <summary>Raised once, when the program is about to end: the last moment to save.</summary>
    public event Action? Quitting;

    public void Quit()
    {
        if (isQuitting)
            return;
        isQuitting = true;
        try
        {
            Quitting?.Invoke();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    /// <summary>
    /// Shows a page in the browser. Addresses come from servers and links, so only https passes, and http to this machine.
    /// False, with a line in the log, for anything else.
    /// </summary>
    public bool OpenAddress(string address)
    {
        if (
            Uri.TryCreate(address, UriKind.Absolute, out var uri)
            && uri.UserInfo.Length == 0
            && (uri.Scheme == "https" || (uri.Scheme == "http" && uri.IsLoopback))
        )
            return host.Open(uri);
        Log.Warning($"\"{address}\" was not opened: only https addresses are.");
        return false;
    }
}
