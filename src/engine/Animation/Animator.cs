namespace Hollin;

/// <summary>
/// Plays an <see cref="AnimatorConfig"/>: parameters select the state, and the state's curves set the values of named channels, which the owner reads in
/// each frame. On a scene object it advances by itself; otherwise call <see cref="Advance"/>. Unknown names are ignored, so that one script can drive
/// different models.
/// </summary>
public sealed class Animator : Scenescript
{
    readonly Dictionary<string, float> values = new(StringComparer.Ordinal);
    readonly List<string> boolNames = [];
    AnimatorConfig? played;
    AnimatorState? state,
        previous;
    float stateTime,
        previousTime,
        blended,
        blendSeconds;

    /// <summary>Setting it restarts the animator in the first state.</summary>
    public AnimatorConfig? config
    {
        get => played;
        set
        {
            played = value;
            Restart();
        }
    }

    public float speed { get; set; } = 1f;

    /// <summary>Raised with the state's name each time a state starts, even if it is the same one again.</summary>
    public event Action<string>? StateEntered;

    public string stateName => state?.name ?? "";

    /// <summary>Number of runs of the current state so far: 0.5 is the middle of the first run, 1.5 the middle of the second one of a loop.</summary>
    public float normalizedTime => stateTime;

    public bool isInTransition => previous != null;

    /// <summary>Names of all bool parameters, in the order of the file.</summary>
    public IReadOnlyList<string> bools => boolNames;

    public void SetBool(string parameter, bool value) => SetFloat(parameter, value ? 1f : 0f);

    public void SetFloat(string parameter, float value)
    {
        if (values.ContainsKey(parameter))
            values[parameter] = value;
    }

    public void SetTrigger(string parameter) => SetFloat(parameter, 1f);

    public bool GetBool(string parameter) => GetFloat(parameter) != 0f;

    public float GetFloat(string parameter) => values.GetValueOrDefault(parameter);

    /// <summary>Jumps to a state, optionally blended over a time. Does nothing if the state doesn't exist.</summary>
    public void Play(string name, float normalizedTime = 0f, float blend = 0f)
    {
        if (Find(name) is { } next)
            Enter(next, normalizedTime, blend);
    }

    /// <summary>The current value of a channel, or the default if the state has no curve for it.</summary>
    public float Sample(string channel, float fallback = 0f)
    {
        float now = Sample(state, stateTime, channel, fallback);
        return previous == null ? now : math.lerp(Sample(previous, previousTime, channel, fallback), now, blended / blendSeconds);
    }

    public void Advance(float delta)
    {
        if (played == null || state == null)
            return;
        delta *= speed;
        stateTime = TimeAfter(state, stateTime, delta);
        if (previous != null)
        {
            previousTime = TimeAfter(previous, previousTime, delta);
            blended += delta;
            if (blended >= blendSeconds)
                previous = null;
        }
        foreach (var transition in played.transitions)
        {
            if (!Fits(transition) || Find(transition.to) is not { } next)
                continue;
            foreach (var condition in transition.when)
                if (played.triggers.Contains(condition.parameter))
                    values[condition.parameter] = 0f;
            Enter(next, 0f, transition.seconds);
            break;
        }
    }

    protected internal override void OnUpdate(float delta) => Advance(delta);

    void Restart()
    {
        values.Clear();
        boolNames.Clear();
        state = previous = null;
        if (played == null)
            return;
        foreach (var (name, value) in played.bools)
        {
            values[name] = value ? 1f : 0f;
            boolNames.Add(name);
        }
        foreach (var (name, value) in played.floats)
            values[name] = value;
        foreach (string name in played.triggers)
            values[name] = 0f;
        if (played.states.Count > 0)
            Enter(played.states[0], 0f, 0f);
    }

    void Enter(AnimatorState next, float time, float blend)
    {
        (previous, previousTime) = blend > 0f ? (state, stateTime) : (null, 0f);
        state = next;
        stateTime = time;
        blended = 0f;
        blendSeconds = blend;
        StateEntered?.Invoke(next.name);
    }

    bool Fits(AnimatorTransition transition)
    {
        if (transition.from != null ? transition.from != state!.name : transition.to == state!.name)
            return false;
        if (stateTime < transition.after)
            return false;
        foreach (var condition in transition.when)
            if (!Holds(condition))
                return false;
        return transition.when.Count > 0 || transition.after > 0f;
    }

    bool Holds(AnimatorCondition condition)
    {
        float value = GetFloat(condition.parameter);
        if (condition.above == null && condition.below == null)
            return value != 0f == condition.@is;
        return !(value <= condition.above) && !(value >= condition.below);
    }

    float TimeAfter(AnimatorState of, float time, float delta)
    {
        if (of.timeFrom != null)
            return GetFloat(of.timeFrom);
        time += of.seconds > 0f ? delta / of.seconds : 1f;
        return of.loop ? time : math.min(time, 1f);
    }

    static float Sample(AnimatorState? of, float time, string channel, float fallback)
    {
        if (of == null || !of.curves.TryGetValue(channel, out var curve))
            return fallback;
        return curve.Evaluate(of.loop ? time - MathF.Floor(time) : time);
    }

    AnimatorState? Find(string name)
    {
        foreach (var known in played?.states ?? [])
            if (known.name == name)
                return known;
        return null;
    }
}
