using Hollin;

namespace Loam.ECS;

/// <summary>
/// Makes an entity of a scene object when the battle begins. Objects below it that carry such a script too become its
/// children.
/// </summary>
public abstract class SceneViewInitializerBase : Scenescript
{
    /// <summary>The entity is named for the scene object.</summary>
    public bool applyName = true;

    public EntityFlag entityFlags;

    /// <summary>Put on the entity first.</summary>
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
        // The views stand free from here on and follow their entities.
        prop.SetParent(null);
        foreach (var child in nested)
            child.Initialize(world, entity);
    }

    /// <summary>Active scripts on this object and below it that no other initializer is nearer to.</summary>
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

/// <summary>Adds components to the entity that is made of the nearest scene object above.</summary>
public abstract class SceneSourceComponent : Scenescript
{
    public abstract void Apply(World world, in Entity entity);
}

public static class SceneViewInitializer
{
    /// <summary>Makes the entities of all loaded scenes. Call it once, after the features have been constructed.</summary>
    public static void InitializeScene(World world)
    {
        var found = new List<SceneViewInitializerBase>();
        Engine.current.scenes.CollectAll(found);
        found.RemoveAll(static script => script.prop.parent?.GetInParents<SceneViewInitializerBase>() != null);
        foreach (var script in found)
            script.Initialize(world, Entity.Empty);
    }
}
