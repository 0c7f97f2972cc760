namespace Hollin;

/// <summary>All scenes with their objects: loading, frame steps, look-ups. Main thread only.</summary>
public sealed class SceneWorld
{
    readonly FrameLoop frame;
    readonly GameTime time;
    readonly Dictionary<string, Func<Scene, Task>> sources = new(StringComparer.Ordinal);
    readonly List<Scene> loaded = [];
    readonly List<Sceneprop> props = [];
    readonly List<Sceneprop> doomed = [];
    readonly List<Scenescript> starting = [];
    readonly List<Scenescript> updating = [];
    readonly List<Scenescript> lateUpdating = [];

    internal readonly Scene survivors = new("Survivors");

    internal SceneWorld(FrameLoop frame, GameTime time)
    {
        this.frame = frame;
        this.time = time;
        activeScene = new Scene("Start");
        loaded.Add(activeScene);
    }

    /// <summary>Where new objects without a parent stand.</summary>
    public Scene activeScene { get; set; }

    public IReadOnlyList<Scene> loadedScenes => loaded;

    /// <summary>Names a scene and says how to fill it. The task may load assets; the scene counts as loaded when it ends.</summary>
    public void Register(string name, Func<Scene, Task> fill) => sources[name] = fill;

    /// <inheritdoc cref="Register(string, Func{Scene, Task})"/>
    public void Register(string name, Action<Scene> fill) => sources[name] = scene =>
    {
        fill(scene);
        return Task.CompletedTask;
    };

    public bool IsRegistered(string name) => sources.ContainsKey(name);

    /// <summary>Destroys every object that does not survive scene loads, then fills the new scene.</summary>
    public async Task LoadSingle(string name)
    {
        var fill = SourceOf(name);
        foreach (var old in loaded.ToArray())
            Unload(old);
        await Fill(name, fill);
    }

    /// <summary>Adds a scene to those loaded and makes it the active one.</summary>
    public Task LoadAdditive(string name) => Fill(name, SourceOf(name));

    /// <summary>Destroys the scene's objects at once; nothing happens when no scene of this name is loaded.</summary>
    public void Unload(string name)
    {
        if (loaded.Find(s => s.name == name) is { } scene)
            Unload(scene);
    }

    /// <summary>The first active script of this type in order of creation, or nothing.</summary>
    public T? FindFirst<T>() where T : class
    {
        foreach (var prop in props)
            if (prop.isActiveInHierarchy && prop.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Appends all scripts of this type in order of their objects' creation.</summary>
    public void CollectAll<T>(List<T> into, bool includeInactive = false) where T : class
    {
        foreach (var prop in props)
        {
            if (!includeInactive && !prop.isActiveInHierarchy)
                continue;
            foreach (var script in prop.scripts)
                if (script is T found)
                    into.Add(found);
        }
    }

    /// <summary>The first object of this name in order of creation, or nothing.</summary>
    public Sceneprop? Find(string name) => props.Find(p => p.name == name);

    /// <summary>Destroys every object, survivors too.</summary>
    public void DestroyAll()
    {
        foreach (var prop in props.ToArray())
            prop.DestroyNow();
        doomed.Clear();
    }

    internal static void Guard(Scenescript script, Action<Scenescript> step)
    {
        try
        {
            step(script);
        }
        catch (Exception e)
        {
            Log.Exception(e, script);
        }
    }

    internal void Add(Sceneprop prop) => props.Add(prop);
    internal void Remove(Sceneprop prop) => props.Remove(prop);
    internal void MarkForDestruction(Sceneprop prop) => doomed.Add(prop);

    internal void Start(Scenescript script)
    {
        var steps = FrameSteps.Of(script.GetType());
        if (!script.isStarted)
            starting.Add(script);
        if (steps.update && !updating.Contains(script))
            updating.Add(script);
        if (steps.lateUpdate && !lateUpdating.Contains(script))
            lateUpdating.Add(script);
    }

    internal void Update()
    {
        // A script that is started here may create others, which start in the same frame.
        for (int i = 0; i < starting.Count; i++)
        {
            var script = starting[i];
            if (!script.isRunning || script.isStarted)
                continue;
            script.isStarted = true;
            Guard(script, static s => s.OnStart());
        }
        starting.Clear();
        float delta = time.delta;
        for (int i = 0; i < updating.Count; i++)
            if (updating[i] is { isRunning: true } script)
                Step(script, delta, late: false);
        updating.RemoveAll(static s => !s.isRunning);
    }

    internal void LateUpdate()
    {
        float delta = time.delta;
        for (int i = 0; i < lateUpdating.Count; i++)
            if (lateUpdating[i] is { isRunning: true, isStarted: true } script)
                Step(script, delta, late: true);
        lateUpdating.RemoveAll(static s => !s.isRunning);
    }

    internal void DestroyMarked()
    {
        for (int i = 0; i < doomed.Count; i++)
            doomed[i].DestroyNow();
        doomed.Clear();
    }

    static void Step(Scenescript script, float delta, bool late)
    {
        try
        {
            if (late)
                script.OnLateUpdate(delta);
            else
                script.OnUpdate(delta);
        }
        catch (Exception e)
        {
            Log.Exception(e, script);
        }
    }

    Func<Scene, Task> SourceOf(string name) => sources.TryGetValue(name, out var fill)
        ? fill
        : throw new ArgumentException($"There is no scene \"{name}\". Known: {string.Join(", ", sources.Keys.Order())}.");

    async Task Fill(string name, Func<Scene, Task> fill)
    {
        var scene = new Scene(name);
        loaded.Add(scene);
        activeScene = scene;
        await fill(scene);
        await frame.NextFrame();
    }

    void Unload(Scene scene)
    {
        foreach (var root in scene.rootList.ToArray())
            root.DestroyNow();
        loaded.Remove(scene);
        if (activeScene == scene)
            activeScene = loaded.LastOrDefault() ?? survivors;
    }
}
