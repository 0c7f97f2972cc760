namespace Hollin;

/// <summary>
/// Parallel loops that are finished when the call returns. Jobs write only their own slots, so results never depend
/// on the number of threads. Starts no thread and allocates nothing in single-threaded mode or for a single batch.
/// </summary>
public static class Weft
{
    /// <summary>How many threads loops may use, this one included. 1 runs everything on the caller, in order.</summary>
    public static int threads { get; set; } = Math.Max(1, Environment.ProcessorCount - 1);

    /// <summary>Runs the job for 0 to count - 1. A job's exception reaches the caller after the other batches have ended.</summary>
    /// <param name="batch">How many neighbouring indexes one thread takes at a time; choose it so that a batch costs at least 20 microseconds.</param>
    public static void For<TJob>(int count, int batch, ref TJob job) where TJob : struct, IWeftJob
    {
        if (threads <= 1 || count <= batch)
        {
            for (int i = 0; i < count; i++)
                job.Execute(i);
            return;
        }
        var shared = job;
        int batches = (count + batch - 1) / batch;
        Parallel.For(0, batches, new ParallelOptions { MaxDegreeOfParallelism = threads }, b =>
        {
            var mine = shared;
            int end = Math.Min(count, (b + 1) * batch);
            for (int i = b * batch; i < end; i++)
                mine.Execute(i);
        });
    }
}
