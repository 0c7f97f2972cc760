namespace Hollin;

/// <summary>
/// A named object in the scene with its transform, children and scripts. Main thread only. After its destruction the reference stays valid, but <see
/// cref="SceneObjectExtensions.IsAlive(Sceneprop?)"/> returns false.
/// </summary>
public sealed partial class Sceneprop
{
    static int lastId;

    readonly List<Scenescript> scriptList = [];
    readonly SceneWorld? world;
    PropList childList = PropList.empty;
    PropList? siblings;
    bool isActive = true,
        isAsleep,
        isBeingDestroyed;

    /// <summary>Its index among its siblings, including gaps.</summary>
    internal int slot;

    /// <summary>Creates an object in the active scene, or as a child of the parent.</summary>
    public Sceneprop(string name, Sceneprop? parent = null)
        : this(name, parent, Engine.current.scenes, asleep: false) { }

    internal Sceneprop(string name, Sceneprop? parent, SceneWorld? world, bool asleep)
    {
        if (parent is { isDestroyed: true })
            throw new InvalidOperationException($"\"{parent.name}\" has been destroyed and cannot carry \"{name}\".");
        this.name = name;
        this.world = parent != null ? parent.world : world;
        isAsleep = asleep || parent is { isAsleep: true };
        scene = parent != null ? parent.scene : world?.SceneForNew();
        this.parent = parent;
        siblings = parent != null ? parent.ChildrenToChange() : scene?.roots;
        siblings?.Add(this);
    }

    public string name { get; set; }

    /// <summary>Unique while the program runs.</summary>
    public int instanceId { get; } = ++lastId;

    public bool isDestroyed { get; private set; }

    /// <summary>The scene with which it is destroyed. Null for a template's prototype.</summary>
    public Scene? scene { get; internal set; }

    /// <summary>From 0 to 31. Cameras and raycasts can be limited to layers.</summary>
    public int layer { get; set; }

    public Sceneprop? parent { get; private set; }
    public PropList children => childList;
    public IReadOnlyList<Scenescript> scripts => scriptList;

    /// <summary>The object's own setting. <see cref="isActiveInHierarchy"/> is only true if all parents are active too.</summary>
    public bool activeSelf => isActive;

    public bool isActiveInHierarchy => isActive && !isDestroyed && (parent == null || parent.isActiveInHierarchy);

    public void SetActive(bool active)
    {
        if (isActive == active || isDestroyed)
            return;
        isActive = active;
        RefreshAll();
    }

    /// <summary>Keeps the object and its children when scenes are loaded.</summary>
    public void SurviveSceneLoads()
    {
        SetParent(null);
        Move(world?.persistentScene);
    }

    /// <summary>Adds a script and calls its OnCreated immediately. Set the values that it needs there in <paramref name="setUp"/>.</summary>
    public T Add<T>(Action<T>? setUp = null)
        where T : Scenescript, new()
    {
        var script = new T();
        Attach(script);
        setUp?.Invoke(script);
        if (!isAsleep)
            Wake(script);
        return script;
    }

    /// <summary>Adds an existing script, for types that are only known at run time.</summary>
    public void Add(Scenescript script)
    {
        Attach(script);
        if (!isAsleep)
            Wake(script);
    }

    /// <summary>The first script of this class or interface, or null.</summary>
    public T? Get<T>()
        where T : class
    {
        foreach (var script in scriptList)
            if (script is T found)
                return found;
        return null;
    }

    /// <summary>The first one on this object or its descendants, depth first.</summary>
    public T? GetInChildren<T>(bool includeInactive = false)
        where T : class
    {
        if (!includeInactive && !isActive)
            return null;
        if (Get<T>() is { } own)
            return own;
        foreach (var child in childList)
            if (child.GetInChildren<T>(includeInactive) is { } found)
                return found;
        return null;
    }

    /// <summary>The first one on this object or its parents.</summary>
    public T? GetInParents<T>()
        where T : class
    {
        for (var at = this; at != null; at = at.parent)
            if (at.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Appends all scripts on this object and its descendants, depth first.</summary>
    public void CollectInChildren<T>(List<T> into, bool includeInactive = true)
        where T : class
    {
        if (!includeInactive && !isActive)
            return;
        foreach (var script in scriptList)
            if (script is T found)
                into.Add(found);
        foreach (var child in childList)
            child.CollectInChildren(into, includeInactive);
    }

    /// <summary>The first descendant with this name.</summary>
    public Sceneprop? Find(string childName)
    {
        foreach (var child in childList)
            if (child.name == childName)
                return child;
            else if (child.Find(childName) is { } found)
                return found;
        return null;
    }

    /// <summary>Destroys the object and its children at the end of this frame.</summary>
    public void Destroy()
    {
        if (world != null)
            world.MarkForDestruction(this);
        else
            DestroyNow();
    }

    /// <summary>Destroys the object and its children immediately. Can be called anywhere, even by the object's own scripts.</summary>
    public void DestroyNow()
    {
        if (isDestroyed || isBeingDestroyed)
            return;
        isBeingDestroyed = true;
        SetActive(false);
        siblings?.Remove(this);
        DestroyTree();
    }

    internal void WakeTree()
    {
        isAsleep = false;
        for (int i = 0; i < scriptList.Count && !isDestroyed; i++)
            Create(scriptList[i]);
        foreach (var child in childList)
            child.WakeTree();
        RefreshScripts();
    }

    internal void RefreshRunning(Scenescript script)
    {
        bool shouldRun = script.wasCreated && script.enabled && !script.isRemoved && isActiveInHierarchy;
        if (script.isRunning == shouldRun)
            return;
        script.isRunning = shouldRun;
        if (shouldRun)
        {
            world?.Start(script);
            SceneWorld.Guard(script, static s => s.OnEnabled());
        }
        else
        {
            SceneWorld.Guard(script, static s => s.OnDisabled());
        }
    }

    internal void RemoveScript(Scenescript script)
    {
        script.enabled = false;
        if (!scriptList.Remove(script))
            return;
        End(script);
        script.isRemoved = true;
    }

    internal PropList ChildrenToChange() => childList == PropList.empty ? childList = new PropList() : childList;

    void Attach(Scenescript script)
    {
        if (isDestroyed)
            throw new InvalidOperationException($"\"{name}\" has been destroyed and takes no {script.GetType().Name}.");
        if (script.prop != null)
            throw new InvalidOperationException($"This {script.GetType().Name} stands on \"{script.prop.name}\" already.");
        script.prop = this;
        scriptList.Add(script);
        world?.Add(script);
    }

    void Wake(Scenescript script)
    {
        Create(script);
        RefreshRunning(script);
    }

    static void Create(Scenescript script)
    {
        if (script.wasCreated)
            return;
        script.wasCreated = true;
        SceneWorld.Guard(script, static s => s.OnCreated());
    }

    static void End(Scenescript script)
    {
        if (script.wasCreated)
            SceneWorld.Guard(script, static s => s.OnDestroyed());
        script.kind?.Remove(script);
    }

    void RefreshAll()
    {
        RefreshScripts();
        foreach (var child in childList)
            child.RefreshAll();
    }

    void RefreshScripts()
    {
        for (int i = 0; i < scriptList.Count; i++)
        {
            var script = scriptList[i];
            RefreshRunning(script);
            // A script has removed one from the object. Starting again is safe, because finished scripts aren't changed twice.
            if (i >= scriptList.Count || scriptList[i] != script)
                i = -1;
        }
    }

    void DestroyTree()
    {
        if (isDestroyed)
            return;
        isBeingDestroyed = true;
        foreach (var child in childList)
            child.DestroyTree();
        for (int i = 0; i < scriptList.Count; i++)
            End(scriptList[i]);
        // Objects that the scripts have created while they ended.
        foreach (var child in childList)
            child.DestroyTree();
        isDestroyed = true;
    }

    void Move(Scene? to)
    {
        siblings?.Remove(this);
        siblings = to?.roots;
        siblings?.Add(this);
        SetScene(to);
    }

    void SetScene(Scene? to)
    {
        scene = to;
        foreach (var child in childList)
            child.SetScene(to);
    }
}
