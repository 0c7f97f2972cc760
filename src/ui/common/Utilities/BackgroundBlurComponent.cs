using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A soft picture of what lay below the screen when it was opened.</summary>
public sealed class BackgroundBlurComponent : TextureView
{
    RenderTarget? effect;

    public BackgroundBlurComponent() => (Width, Height, IsUpsideDown) = (Length.Fill, Length.Fill, true);

    /// <summary>Pixels across; fewer are softer.</summary>
    public int textureSize { get; init; } = 128;

    protected override void OnShowBegin()
    {
        if (Screen is not { } screen)
            return;
        effect = ScreenStack.current.TakePictureBelow(screen, textureSize);
        Texture = effect.color;
    }

    protected override void OnHideEnd()
    {
        Texture = null;
        effect?.Dispose();
        effect = null;
    }
}
