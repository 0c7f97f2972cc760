using Hollin.Look;

namespace Orrery.Views;

/// <summary>
/// Shows blows and shots on the figures of attackers and their targets. It follows the same events as their sounds, so that a tick that is simulated again
/// shows nothing twice.
/// </summary>
public sealed class FightEffectsModule : IModuleBase, IContext
{
    readonly Dictionary<int, (ShotAsset? look, bool hasSplash)> shots = [];
    GlobalEvent? fires,
        hits;

    public World world { get; set; } = null!;

    public void OnConstruct()
    {
        var feature = world.GetFeature<UnitAttackFeature>()!;
        (fires, hits) = (feature.onFireSoundEvent, feature.onHitSoundEvent);
        fires?.Subscribe(OnFire);
        hits?.Subscribe(OnHit);
    }

    public void OnDeconstruct()
    {
        fires?.Unsubscribe(OnFire);
        hits?.Unsubscribe(OnHit);
    }

    /// <summary>How a kind of unit strikes or shoots; null for the unarmed.</summary>
    public ShotAsset? ShotOf(int unitType) => Find(unitType).look;

    void OnFire(in Entity unit)
    {
        if (!unit.IsAlive() || FigureOf(in unit) is not { } figure || ShotOf(unit.Read<UnitTypeComponent>().unitType)?.launch is not { } launch)
            return;
        var direction = unit.Read<CurrentAttackData>().direction;
        BattleStage.instance.picture.Play(
            launch,
            figure,
            turn: direction.lengthSquared > 0f ? math.atan2(direction.y, direction.x) : math.PI / 2f - figure.yaw
        );
    }

    void OnHit(in Entity unit)
    {
        if (!unit.IsAlive() || FigureOf(in unit) is not { } figure)
            return;
        var hitter = unit.Read<LastHitter>();
        if (hitter.unitType == 0)
            return;
        var (look, hasSplash) = Find(hitter.unitType);
        var attacker = FindAttacker(in unit, in hitter);
        var way = attacker.IsAlive() ? unit.GetPosition() - attacker.GetPosition() : new float3(-math.sin(figure.yaw), 0f, -math.cos(figure.yaw));
        int side = hitter.player.IsAlive() ? (int)hitter.player.Read<PlayerData>().player : 0;
        float turn = math.atan2(way.z, way.x);
        var picture = BattleStage.instance.picture;
        if (unit.Has<IsBuilding>())
            picture.Play("hit-building", figure, side, turn: turn);
        else if (IsCritical(in unit))
            picture.Play("hit-critical", figure, side, turn: turn);
        // The shot itself shows its explosion; the units around it only flinch.
        else if (hasSplash && look is { speed: > 0f })
            picture.Play("hit-light", figure, side, turn: turn);
        else if (look?.impact is { } impact)
            picture.Play(impact, figure, side, turn: turn);
    }

    /// <summary>Whether the unit's newest damage number is a critical hit.</summary>
    bool IsCritical(in Entity unit)
    {
        if (!world.HasSharedData<DamagePopupItems>() || world.ReadSharedData<DamagePopupItems>().items is not { isCreated: true } list)
            return false;
        var items = list.AsSpan(in world.currentState!.allocator);
        for (int i = items.Length - 1; i >= 0; i--)
            if (items[i].player == unit)
                return items[i].isCritical;
        return false;
    }

    // Returns the nearest unit of the right type and player, since the state doesn't say which unit has hit.
    Entity FindAttacker(in Entity victim, in LastHitter hitter)
    {
        var place = victim.GetPosition();
        var nearest = Entity.Empty;
        float best = float.MaxValue;
        foreach (var unit in world.GetFeature<UnitsFeature>()!.allUnits)
        {
            if (unit.Read<UnitTypeComponent>().unitType != hitter.unitType || UnitUtils.GetOwner(in unit) != hitter.player)
                continue;
            float distance = math.distancesq(unit.GetPosition(), place);
            if (distance < best)
                (best, nearest) = (distance, unit);
        }
        return nearest;
    }

    Figure? FigureOf(in Entity unit) =>
        ((IViewModule)world.entityViews!).GetViewByEntity(in unit) is UnitView { isShown: true } view && view.entity == unit ? view.figure : null;

    (ShotAsset? look, bool hasSplash) Find(int unitType)
    {
        if (shots.TryGetValue(unitType, out var known))
            return known;
        var bullet = world.GetFeature<UnitsFeature>()!.GetLoadedDataConfig(unitType, ensureLoad: false)?.Read<BulletData>().config;
        // A shot's look has the same name as its bullet.
        return shots[unitType] =
            bullet == null
                ? default
                : (
                    BattleStage.instance.picture.ShotOf(bullet.name),
                    bullet.TryRead(out BulletSplashDamage splash) && splash.splashType == BulletSplashDamage.SplashType.Range
                );
    }
}
