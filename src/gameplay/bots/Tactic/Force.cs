namespace Orrery.Gameplay;

/// <summary>What fighters do in a second to those who walk and to those who fly, and what it takes to kill those of them who walk and who fly.</summary>
public readonly record struct Force(float toGround, float toFlyers, float groundHealth, float airHealth)
{
    /// <summary>Who can't hit somebody is not helpless for long: others are called who can.</summary>
    const float makeshift = 0.15f;

    public float health => groundHealth + airHealth;

    /// <summary>By their health.</summary>
    public float shareOfFlyers => health > 0f ? airHealth / health : 0f;

    public static Force operator +(Force a, Force b) =>
        new(a.toGround + b.toGround, a.toFlyers + b.toFlyers, a.groundHealth + b.groundHealth, a.airHealth + b.airHealth);

    public static Force operator *(Force a, float share) => new(a.toGround * share, a.toFlyers * share, a.groundHealth * share, a.airHealth * share);

    /// <summary>How strong they are against those others: twice as many of the same are twice as strong.</summary>
    public float Against(in Force others) => MathF.Sqrt(health * BlowsAt(in others));

    /// <summary>How long they live when all others strike them.</summary>
    public float SecondsAgainst(in Force others) => others.BlowsAt(in this) is > 0f and var blows ? health / blows : float.MaxValue;

    /// <summary>Health that they take from those others in a second.</summary>
    float BlowsAt(in Force others)
    {
        if (toGround + toFlyers <= 0f)
            return 0f;
        float flying = others.shareOfFlyers;
        return 1f / ((1f - flying) / (toGround + toFlyers * makeshift) + flying / (toFlyers + toGround * makeshift));
    }

    /// <summary>They are more than so many times as strong as the others.</summary>
    public bool Beats(in Force others, float times) => Against(in others) > others.Against(in this) * times;
}
