using Hollin;
using Loam.ECS.Collections.LowLevel;

namespace Loam.ECS.Tests.Sample;

struct Owner : IStructComponent
{
    public Entity player;
}

struct Place : IStructComponent
{
    public float2 value;
}

struct Target : IStructComponent
{
    public Entity value;
}

struct Attack : IStructComponent
{
    public float damage;
    public float range;
    public float period;
    public float secondsLeft;
}

struct DamageTaken : IStructComponent
{
    public Entity by;
    public float amount;
}

struct Mana : IStructComponent
{
    public float value;
}

struct Score : IStructComponent
{
    public int kills;
}

struct MatchRules : IStructComponent
{
    public int unitsPerPlayer;
}

struct Bullet : IStructComponent
{
    public Entity by;
    public Entity target;
    public float secondsLeft;
}

struct IsPlayer : IStructComponent;

struct IsHealer : IStructComponent;

struct IsHurried : IStructComponent;

struct IsRaging : IStructComponent;

struct IsGamePaused : IStructComponent;

/// <summary>The last places of a unit, in the state's own memory.</summary>
struct Trail : IComponentDisposable<Trail>
{
    public const int length = 8;

    public MemArrayAllocator<float2> places;
    public int next;

    public void OnDispose(ref MemoryAllocator allocator) => places.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in Trail other)
    {
        places.ReplaceWith(ref allocator, other.places);
        next = other.next;
    }

    public void CopyFrom(ref MemoryAllocator allocator, in Trail other)
    {
        places.CopyFrom(ref allocator, other.places);
        next = other.next;
    }
}
