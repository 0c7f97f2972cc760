using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Movements that many screens share.</summary>
public sealed class TweenConfig : SingleConfig<TweenConfig>
{
    /// <summary>How a card wiggles while it waits.</summary>
    public Wiggle wiggle = new();

    public sealed class Wiggle
    {
        public Ease rotateEase = Ease.InOutSine;

        /// <summary>Seconds from one side to the other.</summary>
        public float rotateDuration = 0.14f;

        /// <summary>The maximum share by which the time varies, so that neighbours aren't in step.</summary>
        public float rotateDurationVariance = 0.25f;

        /// <summary>Degrees to each side.</summary>
        public float rotateAngle = 1.5f;
    }
}

public static class WiggleExtensions
{
    extension(Tween)
    {
        /// <summary>Rocks the part until <see cref="Stop"/> or until it is hidden.</summary>
        public static Tween Wiggle(Part transform, object tag)
        {
            var wiggle = TweenConfig.instance.wiggle;
            float share = 1 - wiggle.rotateDurationVariance * Engine.current.random.value;
            return transform.Animate(
                new Tween
                {
                    from = 0,
                    to = 2 * wiggle.rotateAngle,
                    seconds = wiggle.rotateDuration * share,
                    ease = wiggle.rotateEase,
                    tag = tag,
                    loop = true,
                    reflect = true,
                    update = value => transform.Rotation = value - wiggle.rotateAngle,
                    complete = () => transform.Rotation = 0,
                }
            );
        }

        /// <summary>Completes every tween with this tag.</summary>
        public static void Stop(object tag) => Engine.current.tweens.Complete(tag);
    }
}
