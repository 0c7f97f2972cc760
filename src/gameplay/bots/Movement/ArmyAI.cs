namespace Orrery.Gameplay;

/// <summary>One army: all fighters but a few who take free ground move, fight, wait and go back together.</summary>
public sealed partial class ArmyAI : MovementAI
{
    /// <summary>Who is farther from the army's strongest part is not with it.</summary>
    const float sight = 60f;

    /// <summary>From farther away, enemies are left alone for now.</summary>
    const float foeSight = 48f;

    /// <summary>An army that is so many times as strong as intruders doesn't come home for them: the main base and those who are called see to them.</summary>
    const float trifle = 4f;

    /// <summary>How far before the main base the weaker army waits: there the base strikes whoever follows it.</summary>
    const float shelter = 14f;

    /// <summary>Around the main base, which strikes whoever comes so near.</summary>
    const float guarded = 34f;

    /// <summary>From there others come to help before a fight is over.</summary>
    const float vicinity = 32f;

    /// <summary>An army with less than that together waits for the others: whoever comes first fights alone.</summary>
    const float leastTogether = 0.75f;

    /// <summary>How far an army goes towards a fight before it looks whether all have followed.</summary>
    const float march = 22f;

    /// <summary>Beside their goal nobody runs from enemies any more.</summary>
    const float lastStand = 15f;

    /// <summary>How far somebody goes behind his own, how many seconds a blow lets him, and from how near it must come: nobody gets out of reach of those who shoot.</summary>
    const float stepBack = 8f,
        underFire = 1f,
        atHand = 10f;

    readonly Army army = new();

    enum Move
    {
        Wait,

        /// <summary>Towards ground or a main base, with no enemy in sight.</summary>
        Advance,
        Fight,

        /// <summary>Home, past enemies who are stronger.</summary>
        Flee,
    }

    /// <summary>Where the army's strongest part stands, and how strong that is.</summary>
    float3 core;
    Force coreArmy;

    public ArmyAI(Container container)
        : base(container) => player.Set(new ArmyAIState());

    public override float3 gatheringPlace => player.Read<ArmyAIState>().gatheringPlace;

    public override bool HasAnyEmergencyPoint() => container.world.GetTime() < player.Read<ArmyAIState>().alarmedUntil;

    protected override void OnHit(in DamageHit hit)
    {
        // A main base that shoots back is what the attack is for.
        if (hit.unitSource.Read<UnitTypeComponent>().unitType != UnitType.MainBase)
            RaiseAlarm();
    }

    void RaiseAlarm() => player.Get<ArmyAIState>().alarmedUntil = container.world.GetTime() + damageMemory;

    public override void MindTick(float deltaTime)
    {
        base.MindTick(deltaTime);
        player.Get<ArmyAIState>().gatheringPlace = way.FindGatheringPlace();
        SendParties();
        FindCore();
        if (army.fighters.Count > 0)
            CommandArmy();
    }

    void CommandArmy()
    {
        var all = army.GetForceAround(core, float.MaxValue);
        var intruder = container.tacticAI.FindIntruder();
        var move = ChooseGoal(in all, in intruder, out var place);
        float together = coreArmy.Against(default) / math.max(1f, all.Against(default));
        if (move == Move.Advance && together < leastTogether && !IsNear(core, container.tacticAI.FindEnemyMainBase(), sight))
            place = core;
        if (move == Move.Fight && !IsNear(core, place, march) && !IsNear(place, container.playerBase.GetPosition(), sight * 0.7f))
            place = together < leastTogether ? core : core + math.normalize(place - core) * march;
        var hall = FindMainBaseInReach();
        // Defenders come to whoever strikes their main base. Who ran after each of them would never strike it.
        if (move == Move.Fight && container.strategyAI.isPressing && hall.IsAlive())
            place = hall.GetPosition();
        // Each has a place of his own, as when a person sends them: in one heap, a single throw would hit them all.
        var places = new GroupPlaces(place, container.world.GetFeature<PlayerOrdersFeature>()!.unitInGroupDistance);
        var rear = intruder.IsAlive() ? intruder.GetPosition() : gatheringPlace;
        CollectVictims();
        foreach (var fighter in army.fighters)
        {
            var (unit, position, _, _) = fighter;
            var goal = move == Move.Advance && !IsWithArmy(position) ? rear : place;
            if (move == Move.Fight && FindPlaceBehind(in unit, position) is { } behind)
                SendAway(in unit, behind);
            else if (move == Move.Flee && !IsNear(position, goal, lastStand))
                SendAway(in unit, places.Next(in unit));
            else if (container.strategyAI.isPressing && IsBreaker(in unit, in hall))
                SendAgainst(in unit, in hall);
            else if (!Aim(in fighter) && !IsAtWork(in unit, goal) && !IsNear(position, goal, samePlace * 0.5f))
                Send(in unit, goal == place ? places.Next(in unit) : goal);
        }
    }

    /// <summary>Whoever is hurt badly by somebody beside him steps behind his own, who are then struck in his place. He fights on from there.</summary>
    float3? FindPlaceBehind(in Entity unit, float3 position)
    {
        if (!unit.Has<UnitReceiveDamageInfo>() || UnitUtils.GetHealth(in unit) >= UnitUtils.GetMaxHealth(in unit) * container.careForHurt)
            return null;
        var blow = unit.Read<UnitReceiveDamageInfo>();
        if (blow.receiveDamageTimer <= damageMemory - underFire || !blow.damageDealer.IsAlive())
            return null;
        var dealer = blow.damageDealer.GetPosition();
        return IsNear(position, dealer, atHand) && !IsNear(position, dealer, 1f) ? position + math.normalize(position - dealer) * stepBack : null;
    }

    /// <summary>Past all enemies. On an attack order whoever flees would turn around for each of them, and fall alone.</summary>
    void SendAway(in Entity unit, float3 target)
    {
        if (unit.Has<UnitHasOrder>() && !unit.Has<UnitAttackOrder>() && IsOnItsWay(in unit, target))
            return;
        unit.Remove<ManualAttackTarget>();
        unit.Remove<AttackTargets>();
        Send(in unit, target, OrderType.MoveToPoint);
    }

    /// <summary>Who is called while the army is away follows it when there are several of his kind.</summary>
    bool IsWithArmy(float3 position) => IsNear(position, core, sight) || army.CountAround(position) >= container.waveCount;

    Move ChooseGoal(in Force all, in Entity intruder, out float3 place)
    {
        ref var state = ref player.Get<ArmyAIState>();
        if (FindFoe(in all, in intruder) is { } foe)
        {
            place = foe;
            var others = container.tacticAI.GetArmyAround(place, vicinity);
            bool isAtHome = IsNear(place, container.playerBase.GetPosition(), guarded);
            // Who wavers between two decisions is shot on the way to and fro.
            float needed =
                isAtHome ? container.courageAtHome
                : state.isEngaged ? container.tenacity
                : container.strategyAI.isPressing ? container.siegeCourage
                : container.courage;
            // Two armies that can't grow any more would look at each other until the sea comes.
            state.isDaring = container.buildAI.isRich || container.world.GetTime() > container.lastChanceTime || (state.isDaring && state.isEngaged);
            if (state.isDaring)
                needed *= container.lastChanceCourage;
            var ready = isAtHome || state.isEngaged ? all : coreArmy;
            state.isEngaged = ready.Beats(in others, needed);
            if (state.isEngaged)
                return Move.Fight;
            place = way.PlaceAt(shelter);
            return Move.Flee;
        }
        state.isEngaged = false;
        place = container.tacticAI.FindEnemyMainBase();
        if (container.strategyAI.isPressing)
            return Move.Advance;
        // Out of sight is not gone: fighters who went back to the middle one by one would fall there one by one.
        place = way.PlaceAt(shelter);
        if (!all.Beats(container.tacticAI.knownArmy, container.caution))
            return Move.Wait;
        place = gatheringPlace;
        if (!container.strategyAI.isHoldingOut || FindGround(in all) is not { } ground)
            return Move.Wait;
        place = ground;
        return Move.Advance;
    }

    /// <summary>Who has come near the main base, unless they are too few to turn back for; else the strongest group in the army's sight.</summary>
    float3? FindFoe(in Force all, in Entity intruder)
    {
        var near = container.tacticAI.FindStrongestGroup(core, foeSight);
        if (!intruder.IsAlive())
            return near;
        var place = intruder.GetPosition();
        bool isTrifle = !IsNear(place, core, sight) && all.Beats(container.tacticAI.GetArmyAround(place, vicinity), trifle);
        return isTrifle ? near : place;
    }

    /// <summary>An enemy's main base, once the army's strongest part stands before it.</summary>
    Entity FindMainBaseInReach()
    {
        foreach (var building in bots.activeBuildings)
            if (IsEnemyMainBase(in building) && IsNear(building.GetPosition(), core, sight))
                return building;
        return Entity.Empty;
    }

    void FindCore()
    {
        army.fighters.Clear();
        foreach (var unit in bots.walkers)
            if (IsOwn(in unit) && !unit.Has<ScoutTask>())
                army.fighters.Add(new Fighter(unit, unit.GetPosition(), container.tacticAI.ForceOf(in unit)));
        army.FindStrongestPart(default, float.MaxValue, out core, out coreArmy);
    }
}
