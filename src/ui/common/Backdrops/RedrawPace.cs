namespace Orrery.UI;

/// <summary>Decides when a moving picture is redrawn: in each frame or, if frames are slow, in every third, so that the rest stays smooth.</summary>
struct RedrawPace
{
    const float slowFrame = 0.021f;

    float untilNext;

    public bool IsDue(float seconds)
    {
        if ((untilNext -= seconds) > 0)
            return false;
        untilNext = seconds > slowFrame ? seconds * 2.5f : 0;
        return true;
    }
}
