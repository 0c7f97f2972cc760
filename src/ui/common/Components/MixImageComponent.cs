using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A background that can be pressed, and that fades into another picture without repainting.</summary>
public sealed class MixImageComponent : Button
{
    readonly Mixed picture = new();

    public MixImageComponent()
    {
        Style = null;
        Padding = 0;
        Radius = 0;
        MinHeight = 0;
        IsSelectable = false;
        (Width, Height) = (Length.Fill, Length.Fill);
        Add(picture);
    }

    /// <summary>The current or next one.</summary>
    public Stamp? Shown => picture.Next;

    /// <param name="image">Keep it: it is painted once. It is stretched over the part, so soft pictures can be small.</param>
    /// <param name="mixTime">Seconds of real time; 0 shows it at once.</param>
    public void SetImage(Stamp image, float mixTime)
    {
        if (image == picture.Next && picture.Left <= 0)
            return;
        picture.Before = mixTime > 0 ? picture.Next : null;
        (picture.Next, picture.Time, picture.Left) = (image, mixTime, mixTime);
    }

    // No highlight: it doesn't look like a button.
    protected override void OnPaintOver(IPainter painter) { }

    sealed class Mixed : DrawnPart, IEachFrame
    {
        public Stamp? Before,
            Next;
        public float Time,
            Left;

        public Mixed() => (Width, Height) = (Length.Fill, Length.Fill);

        public void OnFrame(float seconds)
        {
            Left = math.max(0, Left - seconds);
            if (Left <= 0)
                Before = null;
        }

        protected override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
        {
            float share = Left > 0 ? 1 - Left / Time : 1;
            if (Before != null)
                AddStamp(quads, Before, area, Color.white.WithAlpha(opacity * (1 - share)), clip);
            if (Next != null)
                AddStamp(quads, Next, area, Color.white.WithAlpha(opacity * share), clip);
        }
    }
}
