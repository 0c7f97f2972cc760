using System.Diagnostics;

namespace Hollin;

/// <summary>Opens an address in the system's browser. It is passed as a single argument, without a shell.</summary>
public static class Browser
{
    public static bool Open(Uri address)
    {
        var start = new ProcessStartInfo
        {
            UseShellExecute = false,
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        if (OperatingSystem.IsWindows())
        {
            start.FileName = "rundll32";
            start.ArgumentList.Add("url.dll,FileProtocolHandler");
        }
        else
        {
            start.FileName = OperatingSystem.IsMacOS() ? "open" : "xdg-open";
        }
        start.ArgumentList.Add(address.AbsoluteUri);
        try
        {
            using var process = Process.Start(start);
            return process != null;
        }
        catch (System.ComponentModel.Win32Exception e)
        {
            Log.Warning($"No browser could be started ({e.Message}). Open {address.Host} by hand.");
            return false;
        }
    }
}
