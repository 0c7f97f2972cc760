namespace Loam.ECS;

public sealed class DestroyByTimeSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-DestroyByTimeSystem").With<DestroyByTime>().Push();

    public void AdvanceTick(in Entity entity, in float deltaTime)
    {
        ref float time = ref entity.Get<DestroyByTime>().time;
        time -= deltaTime;
        if (time <= 0f)
            world.RemoveEntity(entity);
    }
}
