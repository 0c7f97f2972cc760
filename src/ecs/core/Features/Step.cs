namespace Loam.ECS;

delegate void StepCall(in float deltaTime);

/// <summary>A system's part in one pass.</summary>
/// <param name="interval">The system takes part in ticks that are multiples of this.</param>
// PERF: stores the method to call. To check the interfaces of hundreds of systems in each tick took 15 us.
readonly struct Step(IContext system, StepCall run, Tick interval)
{
    public readonly IContext system = system;
    public readonly StepCall run = run;
    public readonly long interval = interval.v;
}
