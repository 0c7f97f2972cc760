using Hollin;

namespace Loam.ECS;

/// <summary>Creates an entity for a scene object when the battle starts. Child objects that have such a script become children of the entity.</summary>
public abstract class SceneViewInitializerBase : Scenescript
{
    /// <summary>The entity gets the name of the scene object.</summary>
    public bool applyName = true;

    public EntityFlag entityFlags;

    /// <summary>Applied to the entity before everything else.</summary>
    public DataConfig? applyDataConfig;

    public TransformProperties transformProperties = new();

    protected abstract void OnInitialize(World world, in Entity entity);

    internal void Initialize(World world, in Entity rootEntity)
    {
        var entity = world.AddEntity(applyName ? prop.name : "", entityFlags);
        applyDataConfig?.Apply(entity, overrideIfExist: true);
        transformProperties.Apply(entity, prop);
        entity.SetParent_INTERNAL(rootEntity);
        foreach (var source in FindBelow<SceneSourceComponent>())
            source.Apply(world, entity);
        OnInitialize(world, entity);

        var nested = FindBelow<SceneViewInitializerBase>();
        // From here on, the views aren't child objects any more but follow their entities.
        prop.SetParent(null);
        foreach (var child in nested)
            child.Initialize(world, entity);
    }

    /// <summary>Active scripts on this object and its children, except for those that belong to another initializer.</summary>
    List<T> FindBelow<T>()
        where T : Scenescript
    {
        var found = new List<T>();
        prop.CollectInChildren(found, includeInactive: false);
        found.RemoveAll(script => script == this || NearestAbove(script) != this);
        return found;
    }

    static SceneViewInitializerBase? NearestAbove(Scenescript script) =>
        (script is SceneViewInitializerBase ? script.prop.parent : script.prop)?.GetInParents<SceneViewInitializerBase>();
}

/// <summary>Adds components to the entity of the nearest parent object with an initializer.</summary>
public abstract class SceneSourceComponent : Scenescript
{
    public abstract void Apply(World world, in Entity entity);
}

public static class SceneViewInitializer
{
    /// <summary>Creates the entities for all loaded scenes. Call it once, after the features were constructed.</summary>
    public static void InitializeScene(World world)
    {
        var found = new List<SceneViewInitializerBase>();
        Engine.current.scenes.CollectAll(found);
        found.RemoveAll(static script => script.prop.parent?.GetInParents<SceneViewInitializerBase>() != null);
        foreach (var script in found)
            script.Initialize(world, Entity.Empty);
    }
}
