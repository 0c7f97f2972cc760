using Loam.ECS;

namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those of the state's memory.
using Loam.ECS.Collections.LowLevel;

/// <summary>What the triggers remember for each player.</summary>
public struct PlayerTriggerStates : IComponentDisposable<PlayerTriggerStates>
{
    /// <summary>By player number, ten of them.</summary>
    public MemArrayAllocator<States> items;

    public void OnDispose(ref MemoryAllocator allocator) => items.DisposeWithData(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in PlayerTriggerStates other) => items.ReplaceWithData(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in PlayerTriggerStates other) => items.CopyFromWithData(ref allocator, in other.items);

    public struct States : IComponentDisposable<States>
    {
        /// <summary>Whether a trigger may still fire.</summary>
        public Dictionary<TriggerKey, bool> states;

        /// <summary>Seconds until a kept trigger may fire again.</summary>
        public Dictionary<TriggerKey, float> timeout;

        /// <summary>The last answer of each condition.</summary>
        public Dictionary<TriggerKey, bool> previousConditionStates;

        public void OnDispose(ref MemoryAllocator allocator)
        {
            states.Dispose(ref allocator);
            timeout.Dispose(ref allocator);
            previousConditionStates.Dispose(ref allocator);
        }

        public void ReplaceWith(ref MemoryAllocator allocator, in States other)
        {
            states.ReplaceWith(ref allocator, in other.states);
            timeout.ReplaceWith(ref allocator, in other.timeout);
            previousConditionStates.ReplaceWith(ref allocator, in other.previousConditionStates);
        }

        public void CopyFrom(ref MemoryAllocator allocator, in States other)
        {
            states.CopyFrom(ref allocator, in other.states);
            timeout.CopyFrom(ref allocator, in other.timeout);
            previousConditionStates.CopyFrom(ref allocator, in other.previousConditionStates);
        }
    }
}

public struct SwitchesData : IComponentDisposable<SwitchesData>
{
    /// <summary>By player number, ten of them.</summary>
    public MemArrayAllocator<SwitchData> items;

    public void OnDispose(ref MemoryAllocator allocator) => items.DisposeWithData(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in SwitchesData other) => items.ReplaceWithData(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in SwitchesData other) => items.CopyFromWithData(ref allocator, in other.items);

    public struct SwitchData : IComponentDisposable<SwitchData>
    {
        public Dictionary<TriggerKey, bool> states;

        public void OnDispose(ref MemoryAllocator allocator) => states.Dispose(ref allocator);

        public void ReplaceWith(ref MemoryAllocator allocator, in SwitchData other) => states.ReplaceWith(ref allocator, in other.states);

        public void CopyFrom(ref MemoryAllocator allocator, in SwitchData other) => states.CopyFrom(ref allocator, in other.states);
    }
}

public struct TimersData : IComponentDisposable<TimersData>
{
    /// <summary>By player number, ten of them.</summary>
    public MemArrayAllocator<TimerData> items;

    public void OnDispose(ref MemoryAllocator allocator) => items.DisposeWithData(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in TimersData other) => items.ReplaceWithData(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in TimersData other) => items.CopyFromWithData(ref allocator, in other.items);

    public struct TimerData : IComponentDisposable<TimerData>
    {
        /// <summary>Seconds.</summary>
        public Dictionary<TriggerKey, float> states;

        public void OnDispose(ref MemoryAllocator allocator) => states.Dispose(ref allocator);

        public void ReplaceWith(ref MemoryAllocator allocator, in TimerData other) => states.ReplaceWith(ref allocator, in other.states);

        public void CopyFrom(ref MemoryAllocator allocator, in TimerData other) => states.CopyFrom(ref allocator, in other.states);
    }
}

public struct LeaderboardsData : IComponentDisposable<LeaderboardsData>
{
    /// <summary>By player number, ten of them.</summary>
    public MemArrayAllocator<LeaderboardData> items;

    public void OnDispose(ref MemoryAllocator allocator) => items.DisposeWithData(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in LeaderboardsData other) => items.ReplaceWithData(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in LeaderboardsData other) => items.CopyFromWithData(ref allocator, in other.items);

    public struct LeaderboardData : IComponentDisposable<LeaderboardData>
    {
        public Dictionary<TriggerKey, int> states;

        public void OnDispose(ref MemoryAllocator allocator) => states.Dispose(ref allocator);

        public void ReplaceWith(ref MemoryAllocator allocator, in LeaderboardData other) => states.ReplaceWith(ref allocator, in other.states);

        public void CopyFrom(ref MemoryAllocator allocator, in LeaderboardData other) => states.CopyFrom(ref allocator, in other.states);
    }
}

/// <summary>Deaths and kills within a location, by player number.</summary>
public struct LocationPlayerData : IComponentDisposable<LocationPlayerData>
{
    public MemArrayAllocator<UnitData> deaths;
    public MemArrayAllocator<UnitData> kills;

    public void OnDispose(ref MemoryAllocator allocator)
    {
        deaths.DisposeWithData(ref allocator);
        kills.DisposeWithData(ref allocator);
    }

    public void ReplaceWith(ref MemoryAllocator allocator, in LocationPlayerData other)
    {
        deaths.ReplaceWithData(ref allocator, in other.deaths);
        kills.ReplaceWithData(ref allocator, in other.kills);
    }

    public void CopyFrom(ref MemoryAllocator allocator, in LocationPlayerData other)
    {
        deaths.CopyFromWithData(ref allocator, in other.deaths);
        kills.CopyFromWithData(ref allocator, in other.kills);
    }

    public struct UnitData : IComponentDisposable<UnitData>
    {
        /// <summary>By unit type.</summary>
        public Dictionary<int, int> counts;

        public void OnDispose(ref MemoryAllocator allocator) => counts.Dispose(ref allocator);

        public void ReplaceWith(ref MemoryAllocator allocator, in UnitData other) => counts.ReplaceWith(ref allocator, in other.counts);

        public void CopyFrom(ref MemoryAllocator allocator, in UnitData other) => counts.CopyFrom(ref allocator, in other.counts);
    }
}
