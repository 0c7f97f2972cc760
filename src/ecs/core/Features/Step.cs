namespace Loam.ECS;

delegate void StepCall(in float deltaTime);

/// <summary>What a system does in one pass.</summary>
/// <param name="every">It takes part in ticks that are multiples of this.</param>
// PERF: with the call looked up once. To ask hundreds of systems in each tick what they are took 15 us.
readonly struct Step(IContext system, StepCall run, Tick every)
{
    public readonly IContext system = system;
    public readonly StepCall run = run;
    public readonly long every = every.v;
}
