namespace Loam.ECS;

/// <summary>A lock of four bytes inside copied memory. Only hold it for a few instructions.</summary>
public struct LockSpinner
{
    public const int SIZE = 4;

    public int value;

    public bool Lock()
    {
        // PERF: SpinWait would put the thread to sleep after a few iterations.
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
