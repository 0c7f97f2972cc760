namespace Orrery.Views;

/// <summary>Starts each state of an animator later than at its beginning, so that neighbours don't move in step.</summary>
public sealed class SetOffset : Scenescript
{
    /// <summary>The animator's parameter that says how much later: 0.5 is the middle.</summary>
    public string offsetParameter = "";

    Animator? animator;

    protected override void OnEnabled()
    {
        animator = prop.Get<Animator>();
        if (animator != null)
            animator.StateEntered += OnStateEnter;
    }

    protected override void OnDisabled()
    {
        if (animator != null)
            animator.StateEntered -= OnStateEnter;
    }

    // Playing it again raises the event again, and then nothing is left to do.
    void OnStateEnter(string state)
    {
        float offset = animator!.GetFloat(offsetParameter);
        if (offset > animator.normalizedTime)
            animator.Play(state, offset);
    }
}
