namespace Hollin;

/// <summary>Kinds of easing; the numbers are stored in authored data and sent by peers.</summary>
public enum Ease
{
    Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint,
    InSine, OutSine, InOutSine, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce,
    OutInQuad, OutInCubic, OutInQuart, OutInQuint, OutInSine, OutInExpo, OutInCirc, OutInElastic, OutInBack, OutInBounce,
}
