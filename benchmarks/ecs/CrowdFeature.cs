namespace Loam.ECS.Benchmarks;

/// <summary>As many small systems as a battle has, each with its own part of the units.</summary>
sealed class CrowdFeature : Feature
{
    public const int systemCount = 200;

    protected override void OnConstruct()
    {
        for (int i = 0; i < systemCount; i++)
            systemGroup!.AddSystem(new WorkSystem(i));
    }

    sealed class WorkSystem(int number) : ISystemFilter
    {
        public Filter CreateFilter()
        {
            var filter = Filter.Create().With<Vector>();
            return (number % 4 == 0 ? filter.With<Burning>() : filter.Without<Burning>()).Push();
        }

        public void AdvanceTick(in Entity entity, in float deltaTime)
        {
            ref var place = ref entity.Get<Vector>();
            place.x += entity.Read<Velocity>().x * deltaTime;
            if (entity.Read<Life>().value < 0f)
                entity.Remove<Life>();
            if ((entity.id + number) % 100 != 0)
                return;
            if (entity.Has<Burning>())
                entity.Remove<Burning>();
            else
                entity.Set(new Burning { seconds = 1f }, ComponentLifetime.NotifyAllSystems);
        }
    }
}
