using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>
/// Everything that a battle simulates. Nearly all of it lies in one allocator, so that a state is stored, restored and
/// rolled back by copying a few large blocks of memory.
/// </summary>
/// <remarks>References to components are valid until the end of the system that took them, but not after another state was copied into this one.</remarks>
public unsafe partial class State
{
    const uint initialSize = 1024 * 1024;

    static int stateVersion;

    /// <summary>The tick that the state has reached; while a tick runs, that tick.</summary>
    public Tick tick;

    /// <summary>Behind all random numbers of the simulation. Draw through the world.</summary>
    public uint randomState;

    /// <summary>Carries the components that belong to the whole battle.</summary>
    public Entity sharedEntity;

    public readonly FiltersArchetypeStorage storage;
    public MemoryAllocator allocator;
    public PluginsStorage pluginsStorage;

    /// <summary>Changes with each copy into this state, so that code that keeps addresses notices.</summary>
    public int localVersion { get; private set; }

    internal World? world;

    public State()
    {
        storage = new FiltersArchetypeStorage(this);
        columns = (Column*)Unsafe.AsPointer(ref columnTable[0]);
        bitRows = (StateArray<ulong>*)Unsafe.AsPointer(ref typesOfEntity[0]);
        ForgetColumns(columnTable.Length);
        localVersion = ++stateVersion;
    }

    ~State()
    {
        FreeLookups();
        allocator.Dispose();
    }

    /// <summary>Binds the state to a world and creates what a fresh state lacks.</summary>
    /// <param name="freeze">The state is only kept, not simulated: it gets no shared entity.</param>
    public virtual void Initialize(World world, bool freeze, bool restore)
    {
        this.world = world;
        if (!allocator.isValid)
            allocator.Initialize(initialSize);
        pluginsStorage.Initialize(ref allocator);
        SetSimulated(!freeze);
        if (!freeze && sharedEntity.IsEmpty())
            sharedEntity = storage.Create(EntityFlag.None);
    }

    /// <summary>Makes this an independent copy. Types with fields of their own copy them after the base.</summary>
    public virtual void CopyFrom(State other)
    {
        if (isSimulated)
            FollowLookups(other);
        allocator.CopyFrom(other.allocator);
        tick = other.tick;
        randomState = other.randomState;
        sharedEntity = other.sharedEntity;
        pluginsStorage = other.pluginsStorage;
        storage.CopyFrom(other.storage);
        CopyColumns(other);
        CopyLifetimes(other);
        localVersion = ++stateVersion;
    }

    /// <summary>Called after the state was put in place or restored. For types that keep something derived from components.</summary>
    public virtual void Revalidate() { }

    /// <summary>Frees the memory. The state may be initialized or copied into again.</summary>
    public virtual void OnRecycle()
    {
        tick = default;
        randomState = 0;
        sharedEntity = default;
        pluginsStorage = default;
        storage.Clear();
        ClearColumns();
        ClearLifetimes();
        localVersion = 0;
        allocator.Dispose();
        world = null;
    }

    /// <summary>
    /// Fast fingerprint from tick, random state, counts, entity versions and flags. Values of components are not part of
    /// it; their writes show in the versions.
    /// </summary>
    public virtual int GetHash() => (int)tick.v ^ (int)randomState ^ storage.GetHash();
}
