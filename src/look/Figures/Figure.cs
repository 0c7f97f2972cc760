using Hollin.Modelling;

namespace Hollin.Look;

/// <summary>
/// A fighter, building or thing that is drawn each frame. Made by <see cref="BattlePicture.Add(ModelAsset)"/>; move it by
/// writing its fields whenever you like, no call is needed and nothing is allocated. Valid until <see cref="Remove"/>.
/// </summary>
public sealed class Figure
{
    internal readonly FigureBatch batch;
    internal int slot;
    internal FigurePose pose = FigurePose.none;

    /// <summary>On the ground; flyers rise by themselves to their model's altitude.</summary>
    public float3 position;

    /// <summary>Where it faces, in radians: 0 looks along +z, a quarter turn along +x. See <see cref="Face"/>.</summary>
    public float yaw;

    /// <summary>1 as authored; towards 0 it shrinks away, as the dying do.</summary>
    public float scale = 1f;

    /// <summary>Height alone: 0 to 1 while a building grows out of the ground.</summary>
    public float growth = 1f;

    /// <summary>0 is neutral, 1 to 8 are the players' sides.</summary>
    public int side;

    /// <summary>0 stands, 1 walks.</summary>
    public float walk;

    /// <summary>Direction of its aiming parts, in radians from where it faces. Only for figures that never walk.</summary>
    public float aim;

    /// <summary>Progress of an attack from 0 to 1: wind-up until 0.35, strike at 0.5, then back. 0 is rest.</summary>
    public float attack;

    /// <summary>Lights up when hit, up to 1; below 0 it glows green when healed. Ease it back to 0 within a quarter of a second.</summary>
    public float flash;

    /// <summary>Share of the sea's colours: 0.9 for a building that is only remembered.</summary>
    public float fog;

    /// <summary>0 to 1: how much a crowd darkens it, except for its hat.</summary>
    public float shade;

    /// <summary>0 to 1; keeps neighbours out of step. Random unless set.</summary>
    public float seed;

    /// <summary>A cream line around it and a ring under it.</summary>
    public bool isSelected;

    public bool isHidden;

    internal Figure(FigureBatch batch, int slot, float seed)
    {
        this.batch = batch;
        this.slot = slot;
        this.seed = seed;
    }

    public ModelAsset model => batch.model;

    public bool isRemoved => slot < 0;

    /// <summary>Where the health bar hangs, with the lean of the picture: give it to <see cref="Camera.WorldToScreen"/>.</summary>
    public float3 head => batch.HeadOf(this);

    /// <summary>Turns it towards a direction on the ground; a zero direction changes nothing.</summary>
    public void Face(float2 direction)
    {
        if (direction.lengthSquared > 1e-6f)
            yaw = math.atan2(direction.x, direction.y);
    }

    /// <summary>Takes it out of the picture. The handle is dead afterwards; a second call does nothing.</summary>
    public void Remove()
    {
        if (slot >= 0)
            batch.Remove(this);
    }
}
