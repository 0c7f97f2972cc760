using Hollin;

namespace Backend.Hosting;

/// <summary>
/// Gives back what many guests have left behind. The collector works beside the calls and never moves anything then, so that the
/// holes would outgrow what is in use.
/// </summary>
/// <remarks>For a program that only serves: everything stands still meanwhile, for a tenth of a second or two.</remarks>
internal sealed class MemoryCare : IDisposable
{
    const long MostHoles = 80 << 20;

    static readonly TimeSpan Interval = TimeSpan.FromSeconds(10);

    readonly Timer timer = new(static _ => Look(), null, Interval, Interval);

    static void Look()
    {
        if (GC.GetGCMemoryInfo(GCKind.Any).FragmentedBytes < MostHoles)
            return;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: true);
        ProcessMemory.GiveBack();
    }

    public void Dispose() => timer.Dispose();
}
