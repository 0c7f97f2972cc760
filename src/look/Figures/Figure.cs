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

    /// <summary>Size relative to the model. Dying figures shrink towards 0.</summary>
    public float scale = 1f;

    /// <summary>Scales only the height: from 0 to 1 while a building grows out of the ground.</summary>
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

    /// <summary>How much the figure has the sea's colours, from 0 to 1: 0.9 for a building that a player only remembers.</summary>
    public float fog;

    /// <summary>0 to 1: how much a crowd darkens it, except for its hat.</summary>
    public float shade;

    /// <summary>Shifts the figure's motions in time, 0 to 1, so that neighbours don't move in step. Differs for each figure unless set.</summary>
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

    /// <summary>Position of the health bar, with the lean of the picture. Pass it to <see cref="Camera.WorldToScreen"/>.</summary>
    public float3 head => batch.HeadOf(this);

    /// <summary>Turns it towards a direction on the ground; a zero direction changes nothing.</summary>
    public void Face(float2 direction)
    {
        if (direction.lengthSquared > 1e-6f)
            yaw = math.atan2(direction.x, direction.y);
    }

    /// <summary>Removes the figure from the picture. Don't use it afterwards; a second call does nothing.</summary>
    public void Remove()
    {
        if (slot >= 0)
            batch.Remove(this);
    }
}
