namespace Hollin;

/// <summary>
/// Parallel loops, which are finished when the call returns. Each index only writes its own data, so results never depend on the number of threads.
/// Allocates nothing. A loop inside a job, or during another thread's loop, runs only on the calling thread.
/// </summary>
public static class Weft
{
    const int open = 1 << 30;

    static readonly Lock turn = new();
    static readonly SemaphoreSlim wake = new(0);
    static readonly List<Thread> helpers = [];
    static Loop current = null!;

    // The bit "open" while other threads can join, plus the number of threads that are working.
    static int gate;

    /// <summary>Number of threads that loops can use, including the calling one. 1 runs everything on the caller, in order.</summary>
    public static int threads { get; set; } = Math.Max(1, Environment.ProcessorCount - 1);

    /// <summary>Runs the job for each index from 0 to count - 1. An exception is thrown to the caller after the other batches have ended.</summary>
    /// <param name="batch">Number of consecutive indices that a thread takes at a time. A batch should take at least 20 microseconds.</param>
    public static void For<TJob>(int count, int batch, ref TJob job)
        where TJob : struct, IWeftJob
    {
        if (threads > 1 && count > batch && !turn.IsHeldByCurrentThread && turn.TryEnter())
        {
            try
            {
                Loop<TJob>.shared.Start(count, Math.Max(1, batch), job);
                return;
            }
            finally
            {
                turn.Exit();
            }
        }
        for (int i = 0; i < count; i++)
            job.Execute(i);
    }

    static void Run(Loop loop, int batches)
    {
        int wanted = Math.Min(threads, batches) - 1;
        while (helpers.Count < wanted)
        {
            var helper = new Thread(RunHelper) { IsBackground = true, Name = $"Weft {helpers.Count + 1}" };
            helpers.Add(helper);
            helper.Start();
        }
        current = loop;
        Volatile.Write(ref gate, open);
        wake.Release(wanted);
        loop.Work();
        // Threads that wake up now can't join any more.
        Interlocked.And(ref gate, ~open);
        var wait = new SpinWait();
        while (Volatile.Read(ref gate) != 0)
            wait.SpinOnce(sleep1Threshold: -1);
    }

    static void RunHelper()
    {
        while (true)
        {
            wake.Wait();
            int before = Volatile.Read(ref gate);
            while ((before & open) != 0)
            {
                int seen = Interlocked.CompareExchange(ref gate, before + 1, before);
                if (seen == before)
                {
                    current.Work();
                    Interlocked.Decrement(ref gate);
                    break;
                }
                before = seen;
            }
        }
    }

    abstract class Loop
    {
        public abstract void Work();
    }

    sealed class Loop<TJob> : Loop
        where TJob : struct, IWeftJob
    {
        public static readonly Loop<TJob> shared = new();

        TJob job;
        int count,
            batch,
            next;
        Exception? failure;

        public void Start(int newCount, int newBatch, in TJob newJob)
        {
            job = newJob;
            count = newCount;
            batch = newBatch;
            next = 0;
            failure = null;
            Run(this, (count + batch - 1) / batch);
            job = default;
            if (failure != null)
                System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(failure);
        }

        public override void Work()
        {
            var mine = job;
            while (true)
            {
                long from = (long)(Interlocked.Increment(ref next) - 1) * batch;
                if (from >= count)
                    return;
                try
                {
                    for (int i = (int)from, end = (int)Math.Min(count, from + batch); i < end; i++)
                        mine.Execute(i);
                }
                catch (Exception e)
                {
                    Interlocked.CompareExchange(ref failure, e, null);
                }
            }
        }
    }
}
