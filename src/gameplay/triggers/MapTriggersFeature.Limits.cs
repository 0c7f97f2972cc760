namespace Orrery.Gameplay;

/// <summary>Which trigger is asked first. Only maps with far too many begin a tick where the last one has ended.</summary>
public struct TriggersTurn : IStructComponent
{
    public int first;
}

// Whatever somebody writes in the workshop, each tick comes to its end. Work is counted, not timed, so all peers stop the same triggers.
public sealed partial class MapTriggersFeature
{
    // Looks at a unit, or what takes as long. A trigger may run for each of 400 who are in its place, and look at all of them each time.
    const int mostWorkOfRun = 800_000,
        mostWorkOfTick = 1_000_000,
        workOfAction = 10;

    // In one tick, and of one kind in all.
    const int mostThings = 1000;

    // In a battle. A trigger that tells something in each tick must not fill the disk that the log is kept on.
    const int mostTold = 10_000;

    readonly HashSet<(Entity trigger, string fault)> reported = [];
    readonly HashSet<(Tick tick, Entity trigger, Entity player, int action)> told = [];
    int work,
        workBefore,
        things;

    /// <summary>Whoever hasn't run yet does so in the next tick.</summary>
    internal bool isOverworked => work > mostWorkOfTick;

    /// <summary>A tick that is simulated again counts anew.</summary>
    internal void BeginTick() => (work, things) = (0, 0);

    /// <summary>For one more of what triggers leave behind.</summary>
    /// <param name="fault">What the trigger does when there is none; goes on after its name.</param>
    /// <param name="left">Those that are there.</param>
    internal bool TakeRoom(in ConditionContext context, string fault, Filter left = default)
    {
        if (++things <= mostThings && (!left.IsAlive() || left.Count < mostThings))
            return true;
        ReportOnce(in context.contextTrigger, fault);
        return false;
    }

    /// <summary>False when the tick is simulated again, and in replays: what goes out of the battle goes out once.</summary>
    internal bool IsFirstTime(in ConditionContext context)
    {
        if (BattleHost.isReplay)
            return false;
        if (told.Count < mostTold)
            return told.Add((world.GetCurrentTick(), context.contextTrigger, context.contextPlayer, context.contextIndex));
        ReportOnce(in context.contextTrigger, "has more to tell than a battle has room for. Nobody hears the rest.");
        return false;
    }

    /// <summary>Into the log, and for the map's maker, who reads it when he is back in the workshop.</summary>
    /// <param name="fault">Goes on after the trigger's name.</param>
    internal void ReportOnce(in Entity trigger, string fault, Exception? cause = null)
    {
        if (!reported.Add((trigger, cause?.Message ?? fault)))
            return;
        Report($"The trigger \"{trigger.Read<TriggerData>().trigger.name}\" {fault}");
        if (cause != null)
            Log.Exception(cause);
    }

    void Report(string fault)
    {
        world.GetFeature<MapsFeature>()!.oversights.Add(fault);
        Log.Error(fault);
    }

    /// <summary>For what an action does beyond a look at each unit.</summary>
    internal void AddWork(int looks) => work += looks;

    void BeginRun() => workBefore = work;

    /// <returns>False when the trigger that runs has done too much.</returns>
    bool Work(object? part = null)
    {
        work += part switch
        {
            Actions.ActionOnUnits or Actions.Create => workOfAction + context.allUnits.Count,
            Actions.ActionOnTrigger => workOfAction + list.Count,
            Conditions.Bring or Conditions.PowerStats => context.allUnits.Count,
            ICondition => 1,
            _ => workOfAction,
        };
        return work - workBefore <= mostWorkOfRun;
    }

    // It isn't only left there, or it would hold up the others in each tick.
    void EndRun(in Entity trigger)
    {
        if (work - workBefore <= mostWorkOfRun)
            return;
        ReportOnce(in trigger, "does too much at once, or runs itself again and again. It is off for the rest of the battle.");
        trigger.Remove<IsActive>();
        trigger.Remove<TriggerData>();
    }
}
