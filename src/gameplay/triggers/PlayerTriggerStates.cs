namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those in the state's memory.
using Loam.ECS.Collections.LowLevel;

/// <summary>The state of the triggers for each player.</summary>
public struct PlayerTriggerStates : IComponentDisposable<PlayerTriggerStates>
{
    /// <summary>Ten entries, by player number.</summary>
    public MemArrayAllocator<States> items;

    public void OnDispose(ref MemoryAllocator allocator) => items.DisposeWithData(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in PlayerTriggerStates other) => items.ReplaceWithData(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in PlayerTriggerStates other) => items.CopyFromWithData(ref allocator, in other.items);

    public struct States : IComponentDisposable<States>
    {
        /// <summary>Whether a trigger can still run.</summary>
        public Dictionary<TriggerKey, bool> states;

        /// <summary>Seconds until a trigger can run again.</summary>
        public Dictionary<TriggerKey, float> timeout;

        /// <summary>The previous result of each condition.</summary>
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
