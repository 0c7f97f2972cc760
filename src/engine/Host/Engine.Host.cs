namespace Hollin;

public sealed partial class Engine
{
    ProgramFacts? ownFacts;
    Http? ownHttp;

    /// <summary>Set by the window. Without one, it only records what it is asked to do.</summary>
    public IHost host { get; set; } = new HeadlessHost();

    public ProgramFacts program => ownFacts ??= new ProgramFacts(data);
    public Http http => ownHttp ??= new Http();

    /// <summary>The window closes after the frame in which this becomes true.</summary>
    public bool isQuitting { get; private set; }

    /// <summary>False while another program has the focus.</summary>
    public ObservableValue<bool> hasFocus { get; } = new(true);

    /// <summary>Raised once, when the program is about to end. This is the last chance to save.</summary>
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
    /// Opens a page in the browser. Since addresses come from servers and links, only https is allowed, and http to this machine. For all others it logs a
    /// warning and returns false.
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
