namespace Hollin.Screens;

partial class Part
{
    readonly List<PartModule> modules = [];

    public IReadOnlyList<PartModule> Modules
    {
        get => modules;
        init
        {
            foreach (var module in value)
                AddModule(module);
        }
    }

    /// <summary>Before the part is initialised, so that the module misses nothing.</summary>
    public T AddModule<T>(T module) where T : PartModule
    {
        module.Attach(this);
        modules.Add(module);
        return module;
    }

    /// <summary>The first module of the type, or nothing.</summary>
    public T? Module<T>() where T : class
    {
        foreach (var module in modules)
            if (module is T found)
                return found;
        return null;
    }

    internal List<PartModule> ModuleList => modules;

    /// <summary>A value on its way, for as long as the part is shown; it runs in real time.</summary>
    /// <param name="tween">Its tag becomes the part, unless it has one.</param>
    public Tween Animate(Tween tween)
    {
        tween.tag ??= this;
        tween.unscaled = true;
        // One end for each tag, however many tweens a long show sees.
        if (!ownedWhileShown.Exists(item => item is TweenEnd end && end.Tag.Equals(tween.tag)))
            OwnWhileShown(new TweenEnd(tween.tag));
        return Engine.current.tweens.Start(tween);
    }

    sealed record TweenEnd(object Tag) : IDisposable
    {
        public void Dispose() => Engine.current.tweens.Complete(Tag);
    }
}
