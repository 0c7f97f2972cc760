using Hollin;
using Hollin.Look;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Shows figures of a given renderer; several views may share it.</summary>
public class OffscreenRendererViewComponent : TextureView, IEachFrameLate
{
    public OffscreenRendererViewComponent() => (Width, Height, IsUpsideDown) = (Length.Fill, Length.Fill, true);

    bool hasWaited;

    public OffscreenRenderer? offscreenRenderer { get; private set; }

    /// <summary>Holds it until another one comes or the view is hidden.</summary>
    public void SetInfo(OffscreenRenderer? renderer)
    {
        if (offscreenRenderer == renderer)
            return;
        Texture = null;
        offscreenRenderer?.RemoveReference(this);
        offscreenRenderer = renderer;
        renderer?.AddReference(this);
    }

    // Waits until the layout has set its size.
    public virtual void OnLateFrame(float seconds)
    {
        float scale = ScreenStack.current.PixelsPerUnit;
        var pixels = new int2((int)(Size.x * scale), (int)(Size.y * scale));
        if (offscreenRenderer == null || pixels.x < 1 || pixels.y < 1)
            return;
        // A screen's first frame has enough to paint.
        if (!hasWaited)
        {
            hasWaited = true;
            return;
        }
        offscreenRenderer.Draw(pixels);
        if (Texture != offscreenRenderer.texture)
            Texture = offscreenRenderer.texture;
    }

    protected override float2 MeasureContent(float2 room) => float2.zero;

    protected override void OnHideBegin() => SetInfo(null);
}
