using Hollin.Look;
using Orrery.Gameplay.Common.Views;

namespace Orrery.Map;

/// <summary>A zone's border: a rope of floats in the colour of its owner, along which the colour of a captor advances.</summary>
public sealed class ZoneBorderDrawer : Scenescript
{
    ZoneRope? rope;

    /// <summary>How far the captor is, 0 to 1.</summary>
    public float progress { get; private set; }

    /// <summary>The side that the border belongs to: 0 is nobody, 1 to 8 the players.</summary>
    public int sideFrom { get; private set; }

    /// <summary>The side that is taking it.</summary>
    public int sideTo { get; private set; }

    public bool isHidden
    {
        get => rope?.isHidden ?? true;
        set
        {
            if (rope != null)
                rope.isHidden = value;
        }
    }

    /// <summary>Lays the border anew, along these points and back to the first.</summary>
    public void SetPositions(float3[] positions, int count)
    {
        rope?.Remove();
        rope = null;
        if (count <= 0)
            return;
        var outline = new float2[count];
        for (int i = 0; i < count; i++)
            outline[i] = new float2(positions[i].x, positions[i].z);
        rope = BattleStage.instance.picture.AddZone(outline);
        Show();
    }

    public void SetProgress(float progress) => Set(progress, sideFrom, sideTo);

    public void SetSides(int from, int to) => Set(progress, from, to);

    public void Set(float progress, int from, int to)
    {
        (this.progress, sideFrom, sideTo) = (math.clamp(progress, 0f, 1f), from, to);
        Show();
    }

    protected override void OnDestroyed() => rope?.Remove();

    // The rope repaints only what has changed.
    void Show()
    {
        if (rope != null)
            (rope.owner, rope.taker, rope.progress) = (sideFrom, sideTo, progress);
    }
}
