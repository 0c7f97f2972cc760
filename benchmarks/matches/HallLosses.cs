using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Matches;

/// <summary>Notes in each tick what the halls lose, and how much of it to fighters. The rest is the sea's.</summary>
sealed class HallLosses : SystemBase, IAdvanceTick
{
    // What counts as the last blow.
    const int lastTicks = 20 * 2;

    // Before the last half minute the sea leaves each hall a rest, which fighters must take.
    const float seaReturns = 300f,
        seaTakesHalls = 570f;

    readonly Dictionary<Entity, Book> books = [];
    Filter hits;
    Tick counted;

    sealed class Book
    {
        public float health;

        /// <summary>Of the tick before: damage is taken off one tick after the hit.</summary>
        public float hits;
        public readonly Queue<(Tick tick, float toFighters, float toSea)> recent = [];
    }

    /// <summary>What each kind has done to halls.</summary>
    public Dictionary<int, float> byKind { get; } = [];
    public float toFighters { get; private set; }
    public float toSea { get; private set; }

    public override void OnConstruct() => hits = Filter.Create("HallLosses-Hits").With<DamageHit>().Push();

    public void AdvanceTick(in float deltaTime)
    {
        var now = world.GetCurrentTick();
        // A tick that is simulated again has been counted.
        if (now <= counted)
            return;
        counted = now;
        foreach (var player in world.GetFeature<PlayersFeature>()!.allPlayers)
            if (player.Read<PlayerMainBase>().entity is var hall && hall.IsAlive())
                Note(BookOf(hall), UnitUtils.GetHealth(in hall), now);
        foreach (var entity in hits)
            if (entity.Read<DamageHit>() is { value: > 0f } hit && books.TryGetValue(hit.unit, out var book))
            {
                float value = Weathering.GetHitValue(in hit.unit, hit.value);
                byKind[hit.unitSourceType] = byKind.GetValueOrDefault(hit.unitSourceType) + value;
                if (MatchWatch.IsFighter(hit.unitSourceType))
                    book.hits += value;
            }
    }

    Book BookOf(in Entity hall)
    {
        if (!books.TryGetValue(hall, out var book))
            books[hall] = book = new Book { health = UnitUtils.GetHealth(in hall) };
        return book;
    }

    void Note(Book book, float health, Tick now)
    {
        float loss = Math.Max(0f, book.health - health);
        // Burning ground and poison hit nobody. When the sea is back, they can't be told from it.
        float byFighters = world.GetTime() < seaReturns ? loss : Math.Min(loss, book.hits);
        toFighters += byFighters;
        toSea += loss - byFighters;
        if (loss > 0f)
            book.recent.Enqueue((now, byFighters, loss - byFighters));
        while (book.recent.TryPeek(out var oldest) && oldest.tick < now - lastTicks)
            book.recent.Dequeue();
        (book.health, book.hits) = (health, 0f);
    }

    /// <summary>The sea has struck the last blow.</summary>
    public bool WasTakenBySea(in Entity hall) =>
        world.GetTime() >= seaTakesHalls
        && books.TryGetValue(hall, out var book)
        && book.recent.Sum(static one => one.toFighters) < book.recent.Sum(static one => one.toSea);
}
