using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.UI;

/// <summary>
/// What lay below a window when it was opened, soft, so that no word there shines through it. Put it behind everything else.
/// A battle that is played goes on in sight.
/// </summary>
public sealed class BackgroundBlurComponent : TextureView, IEachFrameLate
{
    RenderTarget? effect;

    public BackgroundBlurComponent() => (Width, Height, IsUpsideDown) = (Length.Fill, Length.Fill, true);

    /// <summary>Pixels across; fewer are softer.</summary>
    public int textureSize { get; init; } = 128;

    // Once nothing below comes or goes any more.
    public void OnLateFrame(float seconds)
    {
        if (
            effect != null
            || Screen is not { State: < PartState.Hiding } screen
            || Battle.current is { state: Battle.State.Loaded, parameters.type: not BattleType.MainHub }
        )
            return;
        if (ScreenStack.current.OpenScreens.TakeWhile(open => open != screen).Any(static open => open.State != PartState.Shown))
            return;
        effect = ScreenStack.current.TakePictureBelow(screen, textureSize);
        Texture = effect.color;
        // From then on nothing below needs to be drawn.
        Animate(
            new Tween
            {
                from = 0,
                to = 1,
                seconds = Theme.PanelTime,
                update = share => Tint = Color.white.WithAlpha(share),
                complete = () => screen.CoversAll = true,
            }
        );
    }

    protected override void OnHideEnd()
    {
        Texture = null;
        effect?.Dispose();
        effect = null;
    }
}
