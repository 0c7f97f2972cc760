using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Buildings that live on what is mined decay while their owner has no working mine.</summary>
public sealed class BuildingAutoDamageOnNoResourceFeature : Feature
{
    protected override void InjectFilter(ref FilterBuilder builder) => builder = builder.WithoutShared<IsGamePaused>();

    protected override void OnConstruct()
    {
        AddSystem<PlayerAutoDamageTimerResetSystem>();
        AddSystem<BuildingAutoDamageOnNoResourceSystem>();
        AddSystem<BuildingAutoDamageSystem>();
    }
}

public sealed class PlayerAutoDamageTimerResetSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PlayerAutoDamageTimerResetSystem").With<IsPlayer>().With<IsActive>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime) => player.Get<ResourceMiningTimer>().value += deltaTime;
}

public sealed class BuildingAutoDamageOnNoResourceSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() =>
        Filter.Create("Filter-BuildingAutoDamageOnNoResourceSystem").With<PointResourceValue>().With<ManaPointProduction>().With<IsActive>().Push();

    public void AdvanceTick(in Entity mine, in float deltaTime)
    {
        var owner = UnitUtils.GetOwner(in mine);
        if (owner.IsAlive() && mine.Read<PointResourceValue>().value != 0)
            owner.Get<ResourceMiningTimer>().value = 0f;
    }
}

public sealed class BuildingAutoDamageSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-BuildingAutoDamageSystem").With<AutoDamageOnNoResource>().Push();

    public void AdvanceTick(in Entity building, in float deltaTime)
    {
        var rule = building.Read<AutoDamageOnNoResource>();
        var owner = UnitUtils.GetOwner(in building);
        if (!owner.IsAlive() || owner.Read<ResourceMiningTimer>().value < rule.noMiningTime)
            return;
        ref float timer = ref building.Get<AutoDamageTimer>().timer;
        timer -= deltaTime;
        if (timer > 0f)
            return;
        timer = rule.damageTime;
        UnitUtils.AddDamage(
            in building,
            rule.damageValue,
            building.Read<UnitTypeRuntime>().unitType,
            in owner,
            piercingDamageCoefficient: 0f,
            armorDamageAmplifyAddition: 0f,
            visualHitSizeAddition: 0f,
            isAoeDamage: false
        );
    }
}

/// <summary>Mines go with what there was to mine.</summary>
public sealed class AutoDestroyMineBuildingFeature : Feature, ILoadableFeature
{
    /// <summary>Shown where an empty mine goes.</summary>
    public AssetRef<Tessform> onDestroyEffectViewSourceResource;

    /// <summary>Seconds.</summary>
    public float onDestroyEffectViewLifetime = 2f;

    public ViewId onDestroyEffectViewId { get; private set; }

    protected override void InjectFilter(ref FilterBuilder builder) => builder = builder.WithoutShared<IsGamePaused>();

    protected override void OnConstruct() => AddSystem<AutoDestroyMineBuildingSystem>();

    protected override void OnDeconstruct() => onDestroyEffectViewSourceResource.Unload(this);

    public async Task Load() => onDestroyEffectViewId = await world.LoadViewSource(onDestroyEffectViewSourceResource, this);
}

public sealed class AutoDestroyMineBuildingSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() =>
        Filter.Create("Filter-AutoDestroyMineBuildingSystem").With<ManaPointProduction>().Without<ManaPointProductionDontDestroy>().Without<Destroy>().Push();

    public void AdvanceTick(in Entity mine, in float deltaTime)
    {
        if (mine.Read<PointResourceValue>().value != 0)
            return;
        var feature = GetFeature<AutoDestroyMineBuildingFeature>();
        if (feature.onDestroyEffectViewId != ViewId.Zero)
            EffectUtils.Spawn(mine.GetPosition(), feature.onDestroyEffectViewLifetime, feature.onDestroyEffectViewId);
        EntityUtils.Destroy(in mine);
    }
}
