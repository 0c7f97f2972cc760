using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.UI;

/// <summary>
/// A blurred picture of what was below a window when it opened, so that no text there distracts. Put it behind everything else.
/// During a battle it stays hidden.
/// </summary>
public sealed class BackgroundBlurComponent : TextureView, IEachFrameLate
{
    RenderTarget? effect;

    public BackgroundBlurComponent() => (Width, Height, IsUpsideDown) = (Length.Fill, Length.Fill, true);

    /// <summary>In pixels; smaller is softer.</summary>
    public int textureSize { get; init; } = 128;

    // Once all screens below are fully shown.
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
