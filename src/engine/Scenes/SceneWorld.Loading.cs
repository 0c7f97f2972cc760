namespace Hollin;

public sealed partial class SceneWorld
{
    readonly Dictionary<string, Func<Scene, Task>> sources = new(StringComparer.Ordinal);

    // The scene that the current code fills. Follows its awaits, so that two scenes can be loaded at the same time.
    readonly AsyncLocal<Scene?> filling = new();
    int scenesInFilling;

    /// <summary>Registers a scene by name, with the code that fills it. The scene counts as loaded when the task has ended.</summary>
    public void Register(string name, Func<Scene, Task> fill) => sources[name] = fill;

    /// <inheritdoc cref="Register(string, Func{Scene, Task})"/>
    public void Register(string name, Action<Scene> fill) =>
        sources[name] = scene =>
        {
            fill(scene);
            return Task.CompletedTask;
        };

    public IEnumerable<string> registeredNames => sources.Keys;

    public bool IsRegistered(string name) => sources.ContainsKey(name);

    /// <summary>
    /// Destroys all objects that don't survive the loading of scenes, then fills the new scene. If another scene is still being filled, its task is
    /// cancelled as soon as it creates another object.
    /// </summary>
    public async Task LoadSingle(string name)
    {
        var fill = SourceOf(name);
        foreach (var old in loaded.ToArray())
            Unload(old);
        await Fill(name, fill);
    }

    /// <summary>Loads another scene in addition to the loaded ones and makes it the active one.</summary>
    public Task LoadAdditive(string name) => Fill(name, SourceOf(name));

    /// <summary>Destroys the objects of the scene immediately. Does nothing if it isn't loaded.</summary>
    public void Unload(string name)
    {
        if (loaded.Find(s => s.name == name) is { } scene)
            Unload(scene);
    }

    internal Scene SceneForNew()
    {
        if (scenesInFilling == 0 || filling.Value is not { isFilling: true } own)
            return activeScene;
        return own.isUnloaded ? throw new OperationCanceledException($"The scene \"{own.name}\" was unloaded while it was being filled.") : own;
    }

    Func<Scene, Task> SourceOf(string name) =>
        sources.TryGetValue(name, out var fill) ? fill : throw new ArgumentException($"There is no scene \"{name}\".{Spelling.Hint(name, sources.Keys)}");

    async Task Fill(string name, Func<Scene, Task> fill)
    {
        var scene = new Scene(name) { isFilling = true };
        loaded.Add(scene);
        activeScene = scene;
        filling.Value = scene;
        scenesInFilling++;
        try
        {
            await fill(scene);
        }
        finally
        {
            scene.isFilling = false;
            scenesInFilling--;
        }
        await frame.NextFrame();
    }

    void Unload(Scene scene)
    {
        scene.isUnloaded = true;
        DestroyRoots(scene);
        loaded.Remove(scene);
        if (activeScene == scene)
            activeScene = loaded.LastOrDefault() ?? persistentScene;
    }
}
