namespace Loam.ECS;

/// <summary>What shows entities on the screen.</summary>
public interface IEntityViews
{
    /// <summary>The entity goes. Its components can still be read.</summary>
    void DestroyAllViews(in Entity entity);

    /// <summary>The world goes. Its components can still be read.</summary>
    void OnWorldEnd();
}
