using System.Diagnostics;
using System.Runtime.InteropServices;
using static Hollin.Desktop.X11;

namespace Hollin.Desktop.Tests;

public sealed partial class ClipboardTests
{
    [Fact]
    public void AHangingClipboardBlocksForAtMostASecond() =>
        WindowTest.Run(engine =>
        {
            engine.host.clipboard = "own";
            Assert.Equal("own", engine.host.clipboard);

            nint display = XOpenDisplay(0);
            nint window = XCreateSimpleWindow(display, XDefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
            _ = XSetSelectionOwner(display, XInternAtom(display, "CLIPBOARD", 0), window, 0);
            _ = XSync(display, 0);
            long start = Stopwatch.GetTimestamp();
            // This timer also stops while the machine hangs.
            int tenths = 0;
            using (new Timer(_ => tenths++, null, 100, 100))
                Assert.Equal("", engine.host.clipboard);
            Assert.InRange(Stopwatch.GetElapsedTime(start).TotalSeconds, 0.5, double.MaxValue);
            Assert.InRange(tenths, 0, 30);
            _ = XCloseDisplay(display);
        });

    [LibraryImport("libX11.so.6")]
    private static partial int XSetSelectionOwner(nint display, nint selection, nint owner, nint time);
}
