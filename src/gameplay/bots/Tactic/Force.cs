namespace Orrery.Gameplay;

/// <summary>What fighters do in a second to those who walk and to those who fly, and what it takes to kill those of them who walk and who fly.</summary>
/// <param name="firstToGround">Of <paramref name="toGround"/> the share of those who strike walkers first, since they hurt them most.</param>
/// <param name="firstToFlyers">The same of <paramref name="toFlyers"/>.</param>
public readonly record struct Force(float toGround, float toFlyers, float groundHealth, float airHealth, float firstToGround, float firstToFlyers)
{
    /// <summary>Who can't hit somebody is not helpless for long: others are called who can.</summary>
    const float makeshift = 0.15f;

    /// <summary>Of one fighter, or of several who are alike.</summary>
    public Force(float toGround, float toFlyers, float groundHealth, float airHealth)
        : this(toGround, toFlyers, groundHealth, airHealth, toGround >= toFlyers ? toGround : 0f, toFlyers > toGround ? toFlyers : 0f) { }

    public float health => groundHealth + airHealth;

    /// <summary>By their health.</summary>
    public float shareOfFlyers => health > 0f ? airHealth / health : 0f;

    public static Force operator +(Force a, Force b) =>
        new(
            a.toGround + b.toGround,
            a.toFlyers + b.toFlyers,
            a.groundHealth + b.groundHealth,
            a.airHealth + b.airHealth,
            a.firstToGround + b.firstToGround,
            a.firstToFlyers + b.firstToFlyers
        );

    public static Force operator *(Force a, float share) =>
        new(a.toGround * share, a.toFlyers * share, a.groundHealth * share, a.airHealth * share, a.firstToGround * share, a.firstToFlyers * share);

    /// <summary>How strong they are against those others: twice as many of the same are twice as strong.</summary>
    public float Against(in Force others) => MathF.Sqrt(health * BlowsAt(in others));

    /// <summary>They are more than so many times as strong as the others.</summary>
    public bool Beats(in Force others, float times) => Against(in others) > others.Against(in this) * times;

    /// <summary>How long they live when all others strike them.</summary>
    public float SecondsAgainst(in Force others) => others.BlowsAt(in this) is > 0f and var blows ? health / blows : float.MaxValue;

    /// <summary>Health that they take from those others in a second, until all have fallen.</summary>
    float BlowsAt(in Force others)
    {
        if (toGround + toFlyers <= 0f)
            return 0f;
        float allToGround = toGround + toFlyers * makeshift,
            allToFlyers = toFlyers + toGround * makeshift;
        if (others.health <= 0f)
            return allToGround;
        // While both walkers and flyers stand, each strikes whom he hurts most. Then all turn to those who are left.
        float seconds = math.min(TimeFor(others.groundHealth, firstToGround), TimeFor(others.airHealth, firstToFlyers));
        float ground = math.max(0f, others.groundHealth - seconds * firstToGround),
            air = math.max(0f, others.airHealth - seconds * firstToFlyers);
        return others.health / (seconds + ground / allToGround + air / allToFlyers);
    }

    static float TimeFor(float health, float blows) =>
        health <= 0f ? 0f
        : blows > 0f ? health / blows
        : float.MaxValue;
}
