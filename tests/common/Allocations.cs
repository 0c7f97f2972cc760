namespace Hollin.Testing;

/// <summary>For code that runs each tick or frame.</summary>
static class Allocations
{
    const int tries = 5;

    /// <summary>Warm the code up first: buffers may grow until then.</summary>
    public static void AssertNone(Action run)
    {
        // On a crowded machine the runtime replaces hot code late and then allocates on this thread, once. A fault in
        // the code allocates every time.
        long allocated = 0;
        for (int i = 0; i < tries; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            run();
            allocated = GC.GetAllocatedBytesForCurrentThread() - before;
            if (allocated == 0)
                return;
        }
        Assert.Fail($"{allocated} bytes were allocated. Look for new objects, lambdas that capture, boxed values and texts in what runs each tick or frame.");
    }
}
