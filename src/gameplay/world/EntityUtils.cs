namespace Orrery.Gameplay;

public static class EntityUtils
{
    /// <summary>Removes the entity in the next tick.</summary>
    public static void Destroy(in Entity entity)
    {
        entity.Remove<IsActive>();
        entity.Set(new Destroy(), ComponentLifetime.NotifyAllSystems);
    }

    /// <summary>Removes the entity after this many seconds, but never within the current tick.</summary>
    public static void Destroy(in Entity entity, float lifetime) =>
        SetLifetime(in entity, math.max(lifetime, (Worlds.currentWorld?.GetTickTime() ?? 0f) + 0.001f));

    public static void SetLifetime(in Entity entity, float lifetime) => entity.Set(new DestroyByTime { time = lifetime });
}
