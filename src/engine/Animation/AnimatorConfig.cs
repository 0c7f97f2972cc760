namespace Hollin;

/// <summary>
/// What an <see cref="Animator"/> can do: its parameters, its states, and when it goes from one to the next. The first
/// state is where it starts.
/// </summary>
public sealed class AnimatorConfig : ConfigAsset
{
    /// <summary>Switches that keep their value, with the value they start with.</summary>
    public Dictionary<string, bool> bools = [];

    /// <summary>Numbers, with the value they start with.</summary>
    public Dictionary<string, float> floats = [];

    /// <summary>Switches that fall back as soon as a transition has used them.</summary>
    public List<string> triggers = [];

    public required List<AnimatorState> states;

    /// <summary>Looked through in this order; the first one that fits is taken.</summary>
    public List<AnimatorTransition> transitions = [];
}

public sealed class AnimatorState
{
    public required string name;

    /// <summary>Length of one run.</summary>
    public float seconds = 1f;

    /// <summary>Starts over at its end instead of staying there.</summary>
    public bool loop;

    /// <summary>A float parameter that sets the time within the state, 0 to 1, in place of the clock.</summary>
    public string? timeFrom;

    /// <summary>What the state moves, by the name of the channel; the curve's time runs from 0 to 1.</summary>
    public Dictionary<string, Curve> curves = [];
}

public sealed class AnimatorTransition
{
    /// <summary>Left out: from every state.</summary>
    public string? from;

    public required string to;

    /// <summary>How long both states are blended.</summary>
    public float seconds;

    /// <summary>Waits until the state has come so far; 1 is the end of its first run.</summary>
    public float after;

    /// <summary>All must hold. Without any, <see cref="after"/> alone decides.</summary>
    public List<AnimatorCondition> when = [];
}

public sealed class AnimatorCondition
{
    /// <summary>A bool, float or trigger.</summary>
    public required string parameter;

    /// <summary>For a bool: the value it must have.</summary>
    public bool @is = true;

    /// <summary>For a float.</summary>
    public float? above;

    /// <summary>For a float.</summary>
    public float? below;
}
