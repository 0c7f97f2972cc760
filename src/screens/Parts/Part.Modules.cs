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

    /// <summary>Call it before the part is initialized, so that the module misses no hook.</summary>
    public T AddModule<T>(T module)
        where T : PartModule
    {
        module.Attach(this);
        modules.Add(module);
        return module;
    }

    /// <summary>The first module of the type, or null.</summary>
    public T? Module<T>()
        where T : class
    {
        foreach (var module in modules)
            if (module is T found)
                return found;
        return null;
    }

    internal List<PartModule> ModuleList => modules;

    /// <summary>Runs a tween in real time while the part is shown. It replaces an earlier tween of this part with the same tag.</summary>
    /// <param name="tween">Without a tag of its own, it is tagged with the part.</param>
    public Tween Animate(Tween tween)
    {
        tween.tag ??= this;
        tween.unscaled = true;
        // Only one entry for each tag, however many tweens a long show has.
        if (ownedWhileShown.Find(item => item is TweenEnd end && end.Tag.Equals(tween.tag)) is not TweenEnd running)
            OwnWhileShown(running = new TweenEnd(tween.tag));
        running.Last?.Cancel();
        running.Last = tween;
        return Engine.current.tweens.Start(tween);
    }

    sealed class TweenEnd(object tag) : IDisposable
    {
        public object Tag => tag;
        public Tween? Last { get; set; }

        public void Dispose() => Engine.current.tweens.Complete(tag);
    }
}
