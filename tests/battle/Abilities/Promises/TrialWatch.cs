using Hollin;
using Orrery.Gameplay;

namespace Orrery.Tests.Abilities;

/// <summary>Records all hits after perks and skills have changed them.</summary>
sealed class TrialWatch : SystemBase, IAdvanceTick
{
    readonly List<Trial> trials = [];
    readonly Dictionary<Entity, Trial> byUnit = [];
    Filter hits,
        bullets,
        risen;

    public override void OnConstruct()
    {
        hits = Filter.Create("Filter-PerkTexts-Hits").With<DamageHit>().Push();
        risen = Filter.Create("Filter-PerkTexts-Risen").With<IsAltarNecroEmitted>().Push();
        bullets = Filter.Create("Filter-PerkTexts-Bullets").With<IsBullet>().Push();
    }

    public void Begin(IEnumerable<Trial> all)
    {
        trials.AddRange(all);
        foreach (var trial in trials)
        {
            trial.Begin();
            foreach (var unit in trial.units)
                byUnit[unit] = trial;
        }
    }

    public void End()
    {
        foreach (var unit in trials.SelectMany(static trial => trial.units))
            if (unit.IsAlive())
                UnitUtils.Kill(unit, silent: true);
        trials.Clear();
        byUnit.Clear();
    }

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var trial in trials)
            trial.Record();
        foreach (var entity in hits)
            if (byUnit.TryGetValue(entity.Read<DamageHit>().unit, out var trial))
                trial.RecordHit(in entity.Read<DamageHit>());
        foreach (var bullet in bullets)
            if (byUnit.TryGetValue(bullet.Read<BulletUnitSource>().unitSource, out var trial))
            {
                trial.shotSpeed = MathF.Max(trial.shotSpeed, bullet.Read<Speed>().value);
                trial.splash = MathF.Max(trial.splash, bullet.Read<BulletSplashDamage>().range);
            }
        foreach (var one in risen)
        foreach (var trial in trials)
            trial.hasRisen |= math.distancesq(one.GetPosition(), trial.target.GetPosition()) < 9f;
        foreach (var trial in trials)
            for (int i = 0; i < Math.Abs(trial.question.promise.hitsATick); i++)
                Hit(trial, isOnUnit: trial.question.promise.hitsATick < 0);
    }

    void Hit(Trial trial, bool isOnUnit)
    {
        var (from, to) = isOnUnit ? (trial.target, trial.unit) : (trial.unit, trial.target);
        to.Get<UnitStats>().hitsCount++;
        // Alternates melee hits and shots.
        if (isOnUnit && world.GetCurrentTick().v % 2 == 0)
            from.Set(new IsUnitMelee());
        else if (isOnUnit)
            from.Remove<IsUnitMelee>();
        world
            .AddEntity()
            .Set(
                new DamageHit
                {
                    unit = to,
                    unitSource = from,
                    bullet = from,
                    value = 50f,
                },
                ComponentLifetime.NotifyAllSystems
            );
    }
}
