using System.Runtime.InteropServices;

namespace Hollin.Desktop;

/// <summary>What several classes need of the X server's library.</summary>
static unsafe partial class X11
{
    const string library = "libX11.so.6";

    public static readonly bool isAvailable = OperatingSystem.IsLinux() && NativeLibrary.TryLoad(library, out _);

    /// <summary>Opens a connection for this question. Without an X server, the answer is the default.</summary>
    public static T? Ask<T>(Func<nint, T> question)
    {
        nint display = isAvailable ? XOpenDisplay(0) : 0;
        if (display == 0)
            return default;
        try
        {
            return question(display);
        }
        finally
        {
            _ = XCloseDisplay(display);
        }
    }

    [LibraryImport(library)]
    public static partial nint XOpenDisplay(nint name);

    [LibraryImport(library)]
    public static partial int XCloseDisplay(nint display);

    [LibraryImport(library)]
    public static partial int XFlush(nint display);

    [LibraryImport(library)]
    public static partial int XSync(nint display, int discard);

    [LibraryImport(library)]
    public static partial int XConnectionNumber(nint display);

    [LibraryImport(library)]
    public static partial nint XDefaultRootWindow(nint display);

    [LibraryImport(library)]
    public static partial nint XCreateSimpleWindow(nint display, nint parent, int x, int y, int width, int height, int border, nint borderColor, nint color);

    [LibraryImport(library, StringMarshalling = StringMarshalling.Utf8)]
    public static partial nint XInternAtom(nint display, string name, int onlyIfExists);

    /// <param name="values">Free them, unless they are null.</param>
    [LibraryImport(library)]
    public static partial int XGetWindowProperty(
        nint display,
        nint window,
        nint property,
        nint offset,
        nint length,
        int delete,
        nint wantedType,
        out nint type,
        out int format,
        out nint count,
        out nint left,
        out nint* values
    );

    [LibraryImport(library)]
    public static partial int XFree(nint* memory);
}
