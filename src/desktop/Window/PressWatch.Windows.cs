using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Hollin.Desktop;

// Windows calls a hook with each message when the window library takes it from the queue of this thread.
sealed unsafe partial class PressWatch
{
    const int messageHook = 3,
        taken = 1;

    // In milliseconds.
    const uint maxWait = 10_000;

    const int keyPress = 0x100,
        systemKeyPress = 0x104;

    // Press and release of the left button, followed by those of the right and the middle one.
    const int firstMessage = 0x201,
        messagesPerButton = 3,
        buttonCount = 3;

    static PressWatch? hooked;

    nint hook;

    void StartHook()
    {
        hooked = this;
        hook = SetWindowsHookExW(messageHook, &OnMessage, 0, GetCurrentThreadId());
    }

    void EndHook()
    {
        if (hook != 0)
            _ = UnhookWindowsHookEx(hook);
        hooked = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    static nint OnMessage(int code, nint removal, Message* message)
    {
        if (code >= 0 && removal == taken)
            hooked?.Read(*message);
        return CallNextHookEx(0, code, removal, message);
    }

    void Read(in Message message)
    {
        // During a slow frame, messages wait. Some devices and programs send a wrong time.
        uint waited = (uint)(GetTickCount() - message.time);
        long time = Stopwatch.GetTimestamp() - (waited < maxWait ? waited : 0) * Stopwatch.Frequency / 1000;
        var (button, change) = Math.DivRem(message.kind - firstMessage, messagesPerButton);
        if (message.kind is keyPress or systemKeyPress)
            keyTime = time;
        else if (message.kind >= firstMessage && button < buttonCount && change < 2)
            changes.Enqueue(new Change(button, isPress: change == 0, message.at, time));
    }

    [StructLayout(LayoutKind.Explicit)]
    struct Message
    {
        [FieldOffset(8)]
        public int kind;

        /// <summary>When it was sent, on the clock of <see cref="GetTickCount"/>.</summary>
        [FieldOffset(32)]
        public int time;

        /// <summary>The pointer's position on the screen.</summary>
        [FieldOffset(36)]
        public int2 at;
    }

    [LibraryImport("user32")]
    private static partial nint SetWindowsHookExW(int kind, delegate* unmanaged[Stdcall]<int, nint, Message*, nint> call, nint module, uint thread);

    [LibraryImport("user32")]
    private static partial int UnhookWindowsHookEx(nint hook);

    [LibraryImport("user32")]
    private static partial nint CallNextHookEx(nint hook, int code, nint removal, Message* message);

    [LibraryImport("kernel32")]
    private static partial uint GetCurrentThreadId();

    /// <returns>Milliseconds. They start again at the smallest number after each 50 days.</returns>
    [LibraryImport("kernel32")]
    private static partial int GetTickCount();
}
