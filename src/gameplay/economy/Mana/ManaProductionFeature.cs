namespace Orrery.Gameplay;

/// <summary>
/// Buildings and mines that produce mana for their owners. If a payment is late by a fraction of a tick, the next cycle is shorter, so delays don't add
/// up.
/// </summary>
public sealed class ManaProductionFeature : Feature
{
    /// <summary>Raised for a mine's owner in each tick in which the mine is active.</summary>
    public GlobalEvent? onProductionCooldownChanged;

    // There is no production before the game starts, so all players start with the same mana, however long they take to get ready.
    protected override void InjectFilter(ref FilterBuilder builder) => builder = builder.WithoutShared<IsGamePaused>().WithoutShared<StartGameTimeout>();

    protected override void OnConstruct()
    {
        AddSystem<ManaProductionSystem>();
        AddSystem<ManaPointProductionSystem>();
        AddSystem<ManaProductionOnceSystem>();
    }

    /// <summary>Returns the mana per second that the player's buildings produce.</summary>
    public static float GetIncome(in Entity player)
    {
        float income = 0f;
        foreach (var building in Worlds.current.GetFeature<UnitsFeature>()!.allBuildingsActive)
        {
            if (UnitUtils.GetOwner(in building) != player)
                continue;
            var production = building.Read<ManaProduction>();
            var mine = building.Read<ManaPointProduction>();
            income += (production.time > 0f ? production.value / GetProductionTime(in building) : 0f) + (mine.time > 0f ? mine.value / mine.time : 0f);
        }
        return income / ElixirsFeature.GetManaProductionTimeMultiplier(in player);
    }

    /// <summary>Returns the length in seconds of a production cycle that starts now.</summary>
    public static float GetProductionTime(in Entity building)
    {
        float time = building.Read<ManaProduction>().time;
        return building.TryRead(out ManaSurge surge)
            ? time * math.lerp(surge.quickest, 1f, UnitUtils.GetHealth(in building) / UnitUtils.GetMaxHealth(in building))
            : time;
    }

    /// <summary>Creates an event for this tick: the building has produced mana.</summary>
    public void NotifyProductionTimerReset(in Entity entity)
    {
        var cycle = world.AddEntity();
        cycle.Set(new ManaProductionCycleStarted { manaProductionEntity = entity });
        cycle.Set(new Destroy());
    }
}

public sealed class ManaProductionSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-ManaProductionSystem").With<ManaProduction>().With<Owner>().With<IsActive>().Push();

    public void AdvanceTick(in Entity building, in float deltaTime)
    {
        ref float timer = ref building.Get<ManaProductionTimer>().value;
        timer -= deltaTime;
        if (timer > 0f)
            return;
        timer += ManaProductionFeature.GetProductionTime(in building);
        if (UnitUtils.GetOwner(in building) is var owner && !owner.IsAlive())
            return;
        GetFeature<ManaProductionFeature>().NotifyProductionTimerReset(in building);
        PlayerUtils.AddMana(in owner, building.Read<ManaProduction>().value);
    }
}

public sealed class ManaPointProductionSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() =>
        Filter.Create("Filter-ManaPointProductionSystem").With<ManaPointProduction>().With<Owner>().With<IsActive>().Without<Destroy>().Push();

    public void AdvanceTick(in Entity mine, in float deltaTime)
    {
        var feature = GetFeature<ManaProductionFeature>();
        var owner = UnitUtils.GetOwner(in mine);
        feature.onProductionCooldownChanged?.Execute(in owner);
        ref float timer = ref mine.Get<ManaProductionTimer>().value;
        timer -= deltaTime;
        if (timer > 0f)
            return;
        var production = mine.Read<ManaPointProduction>();
        timer += production.time;
        if (!owner.IsAlive())
            return;
        feature.NotifyProductionTimerReset(in mine);
        int payment = Take(ref mine.Get<PointResourceValue>().value, production.value);
        ResourcesPopupItems.Add(in owner, mine.GetPosition(), payment);
        PlayerUtils.AddMana(in owner, payment);
    }

    /// <summary>If there is no mana left, the mine is one that isn't removed when empty. These pay the full amount.</summary>
    static int Take(ref int left, int payment)
    {
        if (left < 1)
            return payment;
        payment = math.min(payment, left);
        left -= payment;
        return payment;
    }
}

public sealed class ManaProductionOnceSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-ManaProductionOnceSystem").With<ManaProductionOnce>().With<Owner>().With<IsActive>().Push();

    public void AdvanceTick(in Entity entity, in float deltaTime)
    {
        // Waits until the building has an owner who isn't neutral.
        if (!world.GetState<OrreryState>().gameIsStarted || UnitUtils.IsNeutralOrEmpty(in entity))
            return;
        var owner = UnitUtils.GetOwner(in entity);
        int payment = entity.Read<ManaProductionOnce>().value;
        ResourcesPopupItems.Add(in owner, entity.GetPosition(), payment);
        PlayerUtils.AddMana(in owner, payment);
        if (entity.Has<SkinWhenPaid>())
            entity.Set(new UnitViewSourceSkin { skinId = entity.Read<SkinWhenPaid>().skinId });
        entity.Remove<ManaProductionOnce>();
    }
}
