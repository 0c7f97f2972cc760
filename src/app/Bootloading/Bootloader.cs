namespace Orrery.App;

/// <summary>Starts the game's services, one step after the other, and takes them down again. Main thread only.</summary>
public static class Bootloader
{
    static readonly IBootloadable[] bootloadables =
    [
        new BootloadableApp(),
        new BootloadableNetwork(),
        new BootloadableConfigs(),
        new BootloadableLogin(),
        new BootloadableContent(),
        new BootloadableMeta(),
    ];

    static readonly Lazy<IReadOnlyList<IReadOnlyList<IBootloadable>>> orderedBootloadables = new(static () => Bootloadable.OrderByDependencies(bootloadables));

    static readonly Turns loads = new();

    /// <summary>All steps have loaded and none has been unloaded since.</summary>
    public static bool isLoaded { get; private set; }

    public static int bootloadablesCount => bootloadables.Length;

    /// <summary>Ends also when a step has failed: the outcome comes through the callbacks, one of the first or the last.</summary>
    /// <param name="onProgress">The share of steps that are done, up to 1.</param>
    public static Task Load(Action? onComplete, Action<float>? onProgress, Action<Exception>? onError) =>
        // A reload may have cut one off: it ends first, and what it has still loaded does not load twice.
        loads.Take(async () =>
        {
            if (isLoaded)
                await Unload();
            await LoadSteps(onComplete, onProgress, onError);
        });

    static async Task LoadSteps(Action? onComplete, Action<float>? onProgress, Action<Exception>? onError)
    {
        Net.Init();
        int finished = 0;
        foreach (var batch in orderedBootloadables.Value)
        {
            try
            {
                await WhenAllOrFailed(batch.Select(static step => step.LoadAsync()).ToArray());
            }
            catch (Exception e)
            {
                onError?.Invoke(e);
                return;
            }
            finished += batch.Count;
            onProgress?.Invoke(finished / (float)bootloadables.Length);
        }
        isLoaded = true;
        onComplete?.Invoke();
    }

    /// <summary>Takes all steps back, the last one first. One that fails is logged and keeps no other from it.</summary>
    public static async Task Unload()
    {
        foreach (var batch in orderedBootloadables.Value.Reverse())
        foreach (var step in batch)
        {
            try
            {
                await step.UnloadAsync();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
        isLoaded = false;
    }

    static async Task WhenAllOrFailed(Task[] tasks)
    {
        await foreach (var done in Task.WhenEach(tasks))
            await done;
    }
}
