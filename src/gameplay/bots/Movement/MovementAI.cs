using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Decides where the bot's units go. The order of the random draws is part of the battle.</summary>
public sealed partial class MovementAI : SubContainer
{
    const float damageMemory = 5f;

    /// <summary>Who has to wait less than this goes at once.</summary>
    const float leastWait = 0.5f;

    public MovementAI(Container container)
        : base(container) => player.Set(new MovementAIState { pointsOfInterest = new StackArray20<MovementAIState.Point>(mostPoints) });

    public override void MindTick(float deltaTime)
    {
        UpdateReceiveDamageTimer(deltaTime);
        UpdateAttackTimer(deltaTime);
        CollectZones();
        CollectBuildings(deltaTime);
        if (container.strategyAI.isReadyToAttack)
            CollectEnemyUnits();
        CollectDropBoxes();
        SetUnitOrders(deltaTime);
        ReassignUnitsToAttack();
        UpdateMoveOrders(deltaTime);
    }

    /// <summary>In each tick: who has hit the bot's units, and where.</summary>
    public void DetectDamage()
    {
        foreach (var entity in bots.hits)
        {
            var hit = entity.Read<DamageHit>();
            if (!hit.unit.IsAlive() || !hit.unitSource.IsAlive() || !IsOwn(in hit.unit) || IsFriend(in hit.unitSource))
                continue;
            // A main base that shoots back is what the attack is for. As a call for help it would hold only those beside it.
            if (hit.unitSource.Read<UnitTypeComponent>().unitType != UnitType.MainBase)
                AddPointOfInterest(in hit.unitSource, 30f, damageMemory, emergency: true);
            AddPointOfInterest(in hit.unit, 30f, damageMemory, emergency: false);
            container.strategyAI.ResetBattleCooldown();
            hit.unit.Set(new UnitReceiveDamageInfo { damageDealer = hit.unitSource, receiveDamageTimer = damageMemory });
        }
    }

    void UpdateReceiveDamageTimer(float deltaTime)
    {
        foreach (var unit in bots.walkers)
        {
            if (!IsOwn(in unit) || !unit.Has<UnitReceiveDamageInfo>())
                continue;
            ref var info = ref unit.Get<UnitReceiveDamageInfo>();
            info.receiveDamageTimer -= deltaTime;
            if (info.receiveDamageTimer <= 0f || !info.damageDealer.IsAlive())
                unit.Remove<UnitReceiveDamageInfo>();
        }
    }

    void UpdateAttackTimer(float deltaTime)
    {
        ref var state = ref player.Get<MovementAIState>();
        if (state.attackCooldownTimer >= 0f)
            state.attackCooldownTimer -= deltaTime;
    }

    /// <summary>Who has nothing to do joins the fight, if it is near.</summary>
    void ReassignUnitsToAttack()
    {
        MovementAIState.Point best = default;
        idle.Clear();
        foreach (var unit in bots.walkers)
        {
            if (!IsOwn(in unit))
                continue;
            var offered = unit.Read<UnitMovementAIState>().point;
            if (!offered.isActive || !IsHostile(in offered.entity))
                idle.Add(unit);
            else if (!best.isActive || offered.interestFactor > best.interestFactor || (offered.emergency && !best.emergency))
                best = offered;
        }
        if (!best.isActive)
            return;
        float reach = container.maxDistanceToAttackEmergencyPoint * container.maxDistanceToAttackEmergencyPoint;
        foreach (var unit in idle)
            if (PlanarDistance(unit.GetPosition(), best.position) <= reach)
                unit.Set(
                    new UnitMovementAIState
                    {
                        point = best,
                        updateMoveOrderTimer = DrawOrderTimer(),
                        reassignTimer = container.holdOrderDuration,
                    }
                );
    }

    void UpdateMoveOrders(float deltaTime)
    {
        foreach (var unit in bots.walkers)
        {
            if (!IsOwn(in unit) || !unit.Has<UnitMovementAIState>())
                continue;
            ref var task = ref unit.Get<UnitMovementAIState>();
            if (task.timeToMove > leastWait)
            {
                task.timeToMove -= deltaTime;
                continue;
            }
            task.updateMoveOrderTimer -= deltaTime;
            if (task.updateMoveOrderTimer > 0f)
                continue;
            task.updateMoveOrderTimer = DrawOrderTimer();
            if (task.point.isActive && task.point.entity.IsAlive())
                Send(in unit, task.point.position);
        }
    }

    // Straight into the state, like the attack order of a person.
    void Send(in Entity unit, float3 target)
    {
        OrderUtils.CancelOrder(in unit);
        var order = OrderUtils.CreateOrder(player, OrderType.AttackToPoint);
        OrderUtils.AddToOrder(in order, in unit, target);
        OrderUtils.ApplyOrder(in order, target, Entity.Empty);
        UnitMovementUtils.CalculatePath(in unit, target, pathTimer: 0f, stopUnit: true, isManualCommand: false, stopUnitHold: false, maxDistance: 1f);
    }

    float DrawOrderTimer() => container.maxTimeToApplyUnitOrder * container.world.GetRandomValue();

    /// <summary>Somebody's, and not a friend's.</summary>
    bool IsHostile(in Entity entity) => entity.IsAlive() && !UnitUtils.IsNeutralOrEmpty(in entity) && !IsFriend(in entity);
}
