using Orrery.Gameplay;
using Orrery.Testing;
using float3 = Hollin.float3;

namespace Orrery.Tests.Abilities;

/// <summary>Whether a promise is kept for a fighter.</summary>
/// <param name="name">Named in the failure message.</param>
/// <param name="without">For comparison.</param>
/// <param name="tolerance">Share of what was promised.</param>
sealed record Question(string name, int fighter, FighterPromise promise, float[] numbers, Side with, Side without, float tolerance = 0.12f)
{
    const float rounding = 0.05f;

    static readonly int[] altars = [1008, 1010, 1011, 1012];

    const int atOnce = 66,
        ticks = 320;

    /// <summary>Gives the first player all altars, so that their rules are active.</summary>
    public static void HoldAltars(TestBattle battle) =>
        battle.InTick(static () =>
        {
            for (int i = 0; i < altars.Length; i++)
                ArmyCommander.Spawn(altars[i], player: 1, new float3(i * 20f, 0f, 73f));
        });

    /// <summary>Runs many trials at a time, each on its own ground. Returns the broken promises.</summary>
    public static List<string> AskAll(TestBattle battle, IEnumerable<Question> questions)
    {
        var faults = new List<string>();
        foreach (var some in questions.Chunk(atOnce))
        {
            var trials = new List<(Question question, Trial with, Trial without)>();
            var watch = new TrialWatch();
            battle.world.GetFeature<MagnetArrowToNearestUnitFeature>()!.systemGroup!.AddSystem(watch);
            battle.InTick(() =>
            {
                foreach (var question in some)
                    trials.Add((question, new Trial(question, question.with, 2 * trials.Count), new Trial(question, question.without, 2 * trials.Count + 1)));
            });
            // Perks and elixirs are applied first.
            battle.Run(3);
            battle.InTick(() => watch.Begin(trials.SelectMany(static trial => (Trial[])[trial.with, trial.without])));
            battle.Run(ticks);
            faults.AddRange(trials.Select(static trial => trial.question.Judge(trial.with, trial.without)).OfType<string>());
            battle.InTick(watch.End);
            battle.Run(30);
        }
        return faults;
    }

    string? Judge(Trial with, Trial without)
    {
        var (promised, got) = promise.measure!(with, without, numbers);
        float allowed = MathF.Max(promised * tolerance, promise.hitsATick != 0 ? GetChance(promised) : rounding);
        return MathF.Abs(got - promised) <= allowed ? null : $"{name}: {got:0.##} for {promised:0.##}";
    }

    /// <summary>Allowed error of a percentage with this number of hits: four standard deviations.</summary>
    float GetChance(float percent) => 4f * MathF.Sqrt(percent * (100f - percent) / (ticks * Math.Abs(promise.hitsATick)));
}
