using Hollin;
using Orrery.Gameplay;

namespace Orrery.Tests.Abilities;

/// <summary>Checks the ability texts of cards: compares each fighter that has the ability with one that has none.</summary>
public sealed class AbilityTextTests : IDisposable
{
    const int fiddler = 1101,
        yard = 1003,
        spire = 1005;

    /// <summary>By the name with which the text begins.</summary>
    static readonly Dictionary<string, FighterPromise> promises = new()
    {
        ["Answering Claw"] = new("", static (with, _, _) => (35f, 100f * with.hits.Count(static hit => hit is >= 25f and < 28f) / with.taken.Count))
        {
            hitsATick = -12,
            prepare = Survive,
        },
        ["Steady Aim"] = Says(static (with, without) => with.hit > without.hit * 1.3f && with.hits[1] > with.hits[0]),
        ["Hungry Crowd"] = Says(static (with, without) => with.hit > without.hit * 1.05f) with { hasFriend = true },
        ["Heavy Feet"] = Says(static (with, without) => with.slowest < Trial.targetSpeed * 0.8f && without.slowest == Trial.targetSpeed),
        ["Slippery"] = new("", static (with, _, _) => (15f, 100f * with.taken.Count(static hit => hit <= 10f) / with.taken.Count))
        {
            hitsATick = -12,
            prepare = Survive,
        },
        ["Long Legs"] = Says(static (with, _) => with.taken.Count(static hit => hit < 40f) == with.taken.Count / 4) with { hitsATick = -1, prepare = Survive },
        ["Ringing Ears"] = Says(static (with, without) => with.stuns == with.hits.Count / 3 && with.stuns > 0 && without.stuns == 0),
        ["Seeing Stars"] = Says(static (with, without) => with.stuns > 0 && without.stuns == 0) with { tries = 12 },
        ["Dizzy Spell"] = Says(static (with, without) => with.shortest < Trial.targetReach * 0.8f && with.isTargetDown && !without.isTargetDown) with
        {
            target = UnitGroupType.AirUnit,
        },
        ["Seven Arms"] = Says(static (with, without) => with.GetPaceBeside(without) > 5f),
        ["Three Snaps"] = Says(static (with, _) => with.attacks[3] - with.attacks[2] > 2 * (with.attacks[2] - with.attacks[1])),
        ["Wide Sweep"] = Says(static (with, _) => with.secondHits.Count >= with.attacks.Count - 1) with { secondBehind = 0.5f },
        ["One Post"] = new(
            "",
            static (with, _, _) => (33f, Promise.Gain(with.GetDamageTo(UnitGroupType.Building, 1005), with.GetDamageTo(UnitGroupType.Building, 1003)))
        ),
        ["Out of the Way"] = new("", static (with, _, _) => (50f, 100f * with.flyersHit)),
        ["Old Shell"] = Says(static (with, without) => with.growth > 1.1f) with
        {
            prepare = static trial => trial.unit.Get<UnitUpgradeByTimeLevel>().age = 15f,
        },
        ["Broken Pot"] = Says(static (with, _) => with.hits.Count > 0) with { prepare = static trial => trial.FallBesideTarget() },
        ["Burning Tar"] = Says(static (with, _) => with.lost > with.hits.Sum() * 1.2f),
    };

    /// <summary>These need a whole field: true for the fighter alone on it, and false for a Fiddler.</summary>
    static readonly Dictionary<string, Func<Stage, bool>> feats = new()
    {
        ["Charge"] = static stage => stage.IsThereIn(seconds: 1f, distance: 14f),
        ["Three at Once"] = static stage => stage.CountHit(of: 5) == 3,
        ["Bitter Poison"] = static stage => stage.KeepsWoundsOpen(),
        // Away for a second.
        ["Short Cut"] = static stage => stage.IsThereIn(seconds: 1.5f, distance: 27f),
        ["Good Nose"] = static stage => stage.SeesOnlyTheWoundedAfar(),
        ["Sheltering Light"] = static stage => stage.ShieldsAndStrengthensWhoStandsNear(),
        ["No Stops"] = static stage => stage.StrikesInFlightAndGoesHome(),
        ["Bird's Eye"] = static stage => stage.SeesIntoMist(),
        ["Lamp in Sight"] = static stage => stage.Needs(spire) && stage.GrowsWithEach(spire),
        ["Wide Gate"] = static stage => stage.Needs(yard, level: 2),
    };

    readonly TestBattle battle = TestBattle.StartOnOpenGround();

    public void Dispose() => battle.Dispose();

    [Fact]
    public void FightersCanDoWhatTheirCardsSay()
    {
        Question.HoldAltars(battle);
        var questions = new List<Question>();
        var lies = new List<string>();
        foreach (string path in Engine.current.assets.List("cards"))
        {
            var card = Engine.current.assets.Load<DataConfig>(path, this);
            foreach (var ability in card.Read<UnitDescription>().abilities ?? [])
            {
                string text = ability.text!.ToString(),
                    name = text.Split('.')[0];
                int fighter = card.Read<UnitTypeComponent>().unitType;
                if (feats.TryGetValue(name, out var feat))
                {
                    if (!Can(fighter, feat) || Can(fiddler, feat))
                        lies.Add($"{path}, \"{text}\"");
                }
                else if (promises.TryGetValue(name, out var promise))
                    questions.AddRange(
                        Enumerable.Repeat(
                            new Question($"{path}, \"{text}\"", fighter, promise, [], new Side(1, []), new Side(1, [], hasSkills: false)),
                            promise.tries
                        )
                    );
                else
                    lies.Add($"No test knows how to try \"{text}\".");
            }
        }
        // One kind of fighter at a time: a Juggler also hits the targets of its neighbours.
        var faults = questions
            .GroupBy(static question => question.fighter)
            .SelectMany(those => Question.AskAll(battle, those))
            .CountBy(static fault => fault)
            .Where(fault => fault.Value == questions.Count(question => fault.Key.StartsWith(question.name, StringComparison.Ordinal)))
            .Select(static fault => fault.Key);
        Assert.Empty(faults.Concat(lies));
    }

    static FighterPromise Says(Func<Trial, Trial, bool> isTrue) => new("", (with, without, _) => (100f, isTrue(with, without) ? 100f : 0f));

    static void Survive(Trial trial) => trial.Survive();

    bool Can(int fighter, Func<Stage, bool> feat)
    {
        using var stage = new Stage(battle, fighter);
        return feat(stage);
    }
}
