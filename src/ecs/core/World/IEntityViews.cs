namespace Loam.ECS;

/// <summary>Shows entities on the screen.</summary>
public interface IEntityViews
{
    /// <summary>Called when the entity is removed. Its components can still be read.</summary>
    void DestroyAllViews(in Entity entity);

    /// <summary>Called when the world ends. Its components can still be read.</summary>
    void OnWorldEnd();
}
