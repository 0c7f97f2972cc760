namespace Orrery.Gameplay;

/// <summary>Decides where the bot's units go. The order of the random draws is part of the battle.</summary>
public sealed partial class MovementAI : SubContainer
{
    const float damageMemory = 5f;

    /// <summary>Who has to wait less than this goes at once.</summary>
    const float leastWait = 0.5f;

    /// <summary>Units that go to a zone get another part of it each time.</summary>
    const float samePlace = 15f;

    const float longestCaution = 90f,
        shortestCaution = 25f;

    public MovementAI(Container container)
        : base(container) => player.Set(new MovementAIState { pointsOfInterest = new StackArray20<MovementAIState.Point>(mostPoints) });

    /// <summary>Nobody has come near the main base for long: it needs no reserve.</summary>
    public bool isLeftAlone => player.Read<MovementAIState>().undisturbedTime > longestCaution;

    /// <summary>Nobody has come near the main base for a while.</summary>
    public bool isUndisturbed => player.Read<MovementAIState>().undisturbedTime > shortestCaution;

    public override void MindTick(float deltaTime)
    {
        UpdateReceiveDamageTimer(deltaTime);
        UpdateAttackTimer(deltaTime);
        CollectZones();
        CollectBuildings(deltaTime);
        if (container.strategyAI.isReadyToAttack)
            CollectEnemyUnits();
        CollectIntruder();
        CollectDropBoxes();
        PlanSiege(deltaTime);
        if (container.keepsTogether)
        {
            CommandArmy();
            UpdateMoveOrders(deltaTime);
            return;
        }
        SetUnitOrders(deltaTime);
        ReassignUnitsToAttack();
        GatherOthers();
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
        state.undisturbedTime = !FindIntruder().IsAlive() ? state.undisturbedTime + deltaTime : 0f;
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

    /// <summary>Who has nothing to do waits where the next attack begins.</summary>
    void GatherOthers()
    {
        foreach (var unit in bots.walkers)
            if (
                IsOwn(in unit)
                && !unit.Has<UnitMovementAIState>()
                && PlanarDistance(unit.GetPosition(), gatheringPlace) > samePlace * samePlace
                && !IsAtWork(in unit, gatheringPlace)
            )
                Send(in unit, gatheringPlace);
    }

    /// <summary>The nearest; the own one when no other stands.</summary>
    float3 FindEnemyMainBase()
    {
        var home = container.playerBase.GetPosition();
        var found = home;
        foreach (var building in bots.activeBuildings)
            if (IsEnemyMainBase(in building) && (found == home || PlanarDistance(building.GetPosition(), home) < PlanarDistance(found, home)))
                found = building.GetPosition();
        return found;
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
            if (!task.point.isActive || !task.point.entity.IsAlive())
                continue;
            var place = IsEnemyMainBase(in task.point.entity) ? FindNextPlace(in unit, task.point.position) : task.point.position;
            if (IsBreaker(in unit, in task.point.entity))
                SendAgainst(player, in unit, in task.point.entity);
            else if (!IsAtWork(in unit, place))
                Send(in unit, place);
        }
    }

    /// <summary>The unit fights, or is on its way there. A new order would make it lower its weapon and walk on.</summary>
    bool IsAtWork(in Entity unit, float3 target)
    {
        if (unit.Has<AttackTargets>())
            return true;
        var enemy = unit.Read<ManualAttackTarget>().entity;
        if (enemy.IsAlive() && !IsHealthyFriend(in enemy) && AttackUnitUtils.IsTargetInRange(in unit, in enemy, rangeFactor: 1f))
            return true;
        return unit.Has<UnitAttackOrder>()
            && UnitMovementUtils.IsMoving(in unit)
            && PlanarDistance(unit.Read<UnitHasOrder>().targetPos, target) <= samePlace * samePlace;
    }

    /// <summary>A healer keeps his eye on somebody also when there is nothing to heal. Healers who looked at each other never left home.</summary>
    bool IsHealthyFriend(in Entity target) => IsFriend(in target) && UnitUtils.GetHealth(in target) >= UnitUtils.GetMaxHealth(in target);

    // Straight into the state, like the orders of a person.
    void Send(in Entity unit, float3 target, OrderType type = OrderType.AttackToPoint)
    {
        OrderUtils.CancelOrder(in unit);
        var order = OrderUtils.CreateOrder(player, type);
        OrderUtils.AddToOrder(in order, in unit, target);
        OrderUtils.ApplyOrder(in order, target, Entity.Empty);
        UnitMovementUtils.CalculatePath(in unit, target, pathTimer: 0f, stopUnit: true, isManualCommand: false, stopUnitHold: false, maxDistance: 1f);
        // Without it nobody charges, or takes a short cut.
        unit.Set(new UnitHasManualCommand());
    }

    /// <summary>Past all enemies. On an attack order whoever flees would turn around for each of them, and fall alone.</summary>
    void SendAway(in Entity unit, float3 target)
    {
        bool isOnItsWay =
            unit.Has<UnitHasOrder>()
            && !unit.Has<UnitAttackOrder>()
            && UnitMovementUtils.IsMoving(in unit)
            && PlanarDistance(unit.Read<UnitHasOrder>().targetPos, target) <= samePlace * samePlace;
        if (isOnItsWay)
            return;
        unit.Remove<ManualAttackTarget>();
        unit.Remove<AttackTargets>();
        Send(in unit, target, OrderType.MoveToPoint);
    }

    /// <summary>
    /// Before an enemy's main base those who hurt buildings more than fighters leave the defenders to the others. An army that
    /// few are left to resist goes for it as a whole: while it hunted defenders, new ones would come.
    /// </summary>
    bool IsBreaker(in Entity unit, in Entity target)
    {
        if (!IsEnemyMainBase(in target))
            return false;
        if (container.strategyAI.isStriking)
            return true;
        if (PlanarDistance(unit.GetPosition(), target.GetPosition()) > container.breakRange * container.breakRange)
            return false;
        float toBuildings = 0f,
            toFighters = 0f;
        foreach (ref readonly var item in unit.Read<UnitDamageRuntime>().items.AsSpan(in container.world.GetState<OrreryState>().allocator))
            if (item.groupType == UnitGroupType.Building)
                toBuildings = item.damageTo;
            else
                toFighters = math.max(toFighters, item.damageTo);
        return toBuildings > (container.strategyAI.isOverwhelming ? 0f : toFighters);
    }

    static void SendAgainst(in Entity player, in Entity unit, in Entity target)
    {
        if (unit.Read<ManualAttackTarget>().entity == target && !unit.Read<UnitHasOrder>().allowRetarget)
            return;
        var place = target.GetPosition();
        OrderUtils.CancelOrder(in unit);
        var order = OrderUtils.CreateOrder(player, OrderType.AttackToPoint);
        OrderUtils.AddToOrder(in order, in unit, place);
        OrderUtils.ApplyOrder(in order, place, in target);
        unit.Get<UnitHasOrder>().allowRetarget = false;
        unit.Remove<AttackTargets>();
        unit.Set(new ManualAttackTarget { entity = target, lastKnownPosition = place });
    }

    float DrawOrderTimer() => container.maxTimeToApplyUnitOrder * container.world.GetRandomValue();

    /// <summary>Somebody's, and not a friend's.</summary>
    bool IsHostile(in Entity entity) => entity.IsAlive() && !UnitUtils.IsNeutralOrEmpty(in entity) && !IsFriend(in entity);
}
