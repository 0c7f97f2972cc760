namespace Orrery.Views;

/// <summary>Starts each state of an animator with an offset, so that neighbours don't move in step.</summary>
public sealed class SetOffset : Scenescript
{
    /// <summary>The animator's parameter that contains the offset: 0.5 is the middle of the state.</summary>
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

    // Playing the state at its offset raises this event again, which then changes nothing.
    void OnStateEnter(string state)
    {
        float offset = animator!.GetFloat(offsetParameter);
        if (offset > animator.normalizedTime)
            animator.Play(state, offset);
    }
}
