namespace Hollin;

public sealed partial class SceneWorld
{
    readonly Dictionary<string, Func<Scene, Task>> sources = new(StringComparer.Ordinal);

    // Follows the code that fills a scene through its awaits, so that two scenes can load at once.
    readonly AsyncLocal<Scene?> filling = new();
    int scenesInFilling;

    /// <summary>Names a scene and says how to fill it. The task may load assets; the scene counts as loaded when it ends.</summary>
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
    /// Destroys every object that does not survive scene loads, then fills the new scene. A scene that was still being
    /// filled is given up: its load ends cancelled as soon as it makes another object.
    /// </summary>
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
            activeScene = loaded.LastOrDefault() ?? survivors;
    }
}
