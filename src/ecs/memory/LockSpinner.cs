namespace Loam.ECS;

/// <summary>A lock of four bytes that lives inside copied memory. Hold it for a few instructions only.</summary>
public struct LockSpinner
{
    public const int SIZE = 4;

    public int value;

    public bool Lock()
    {
        // PERF: no SpinWait, which would put the thread to sleep after a few turns.
        while (Interlocked.CompareExchange(ref value, 1, 0) != 0)
            Thread.SpinWait(1);
        return true;
    }

    public bool Unlock()
    {
        Volatile.Write(ref value, 0);
        return true;
    }
}
