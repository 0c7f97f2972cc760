namespace Hollin.Screens;

partial class Part
{
    // 0 gone, 1 in place. A part that turns back half-way goes on from where it is.
    float presence = 1,
        presenceFrom;
    int holds;

    /// <summary>Moves the transition on.</summary>
    /// <returns>False when it is over.</returns>
    internal bool AdvanceMotion(float seconds)
    {
        if (motion is not { } running)
            return false;
        if (running is { IsShow: true, IsNew: true })
            return true;
        running.Elapsed += seconds;
        float eased = Easing.Evaluate(Transition?.Ease ?? Ease.Linear, running.Progress);
        presence = presenceFrom + ((running.IsShow ? 1f : 0f) - presenceFrom) * eased;
        Recompose();
        if (running.Progress < 1f)
            return true;
        EndMotion(running);
        return motion != null;
    }

    private protected void StartMotion(bool show, bool immediately, Action? completed)
    {
        presenceFrom = show && State == PartState.Showing && motion == null && presence >= 1f ? 0f : presence;
        float seconds = immediately || Transition == null ? 0f : Transition.Seconds * (show ? 1f : Transition.HideSpeedUp);
        motion = new Motion(show, seconds, completed);
        if (seconds > 0f && Host is { } stack)
        {
            presence = presenceFrom;
            stack.NoteMoving(this);
            Recompose();
            return;
        }
        EndMotionNow(motion);
    }

    /// <summary>
    /// Called in <see cref="LifeHooks.OnHideBegin"/>: what is being hidden, the part's screen for example, stays until the task has
    /// ended.
    /// </summary>
    protected async void KeepUntil(Task task)
    {
        var leaving = this;
        while (leaving.Parent is { State: PartState.Hiding } outer)
            leaving = outer;
        leaving.holds++;
        try
        {
            await task;
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
        leaving.holds--;
    }

    void EndMotionNow(Motion running)
    {
        presence = running.IsShow ? 1f : 0f;
        EndMotion(running);
    }

    void EndMotion(Motion over)
    {
        if (!over.IsShow && holds > 0)
        {
            Host?.NoteMoving(this);
            return;
        }
        if (!over.IsShow)
        {
            EndHide();
            return;
        }
        motion = null;
        // Inside of a screen that is still coming, the part waits for it.
        if (this is Screen || Parent is { State: PartState.Shown })
            EndShow();
        Outside.Run(over.Completed);
    }
}
