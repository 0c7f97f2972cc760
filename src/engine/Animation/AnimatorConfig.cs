namespace Hollin;

/// <summary>The parameters and states of an <see cref="Animator"/>, and the transitions between them. It starts in the first state.</summary>
public sealed class AnimatorConfig : ConfigAsset
{
    /// <summary>Parameters that are true or false, with their initial values.</summary>
    public Dictionary<string, bool> bools = [];

    /// <summary>Parameters that are numbers, with their initial values.</summary>
    public Dictionary<string, float> floats = [];

    /// <summary>Parameters that are reset as soon as a transition has used them.</summary>
    public List<string> triggers = [];

    public required List<AnimatorState> states;

    /// <summary>The first matching transition is used.</summary>
    public List<AnimatorTransition> transitions = [];
}

public sealed class AnimatorState
{
    public required string name;

    /// <summary>Duration of one run.</summary>
    public float seconds = 1f;

    /// <summary>Restarts at the end instead of staying there.</summary>
    public bool loop;

    /// <summary>A float parameter from 0 to 1 that sets the time within the state, instead of the clock.</summary>
    public string? timeFrom;

    /// <summary>The curves of the state by channel name. Their time runs from 0 to 1.</summary>
    public Dictionary<string, Curve> curves = [];
}

public sealed class AnimatorTransition
{
    /// <summary>If it isn't set, the transition starts from every state.</summary>
    public string? from;

    public required string to;

    /// <summary>Duration of the blend.</summary>
    public float seconds;

    /// <summary>The transition waits until the state has run this far; 1 is the end of its first run.</summary>
    public float after;

    /// <summary>All must be true. Without conditions, only <see cref="after"/> counts.</summary>
    public List<AnimatorCondition> when = [];
}

public sealed class AnimatorCondition
{
    /// <summary>Name of a bool, float or trigger.</summary>
    public required string parameter;

    /// <summary>The required value of a bool.</summary>
    public bool @is = true;

    /// <summary>The minimum of a float.</summary>
    public float? above;

    /// <summary>The maximum of a float.</summary>
    public float? below;
}
