namespace Hollin.Modelling;

/// <summary>The animation of a part. The formulas are in the vertex shader for figures, which uses these numbers.</summary>
public enum Motion
{
    /// <summary>Breathes, hops and leans together with the whole figure.</summary>
    Body = 0,

    /// <summary>Swings around its pivot in an attack.</summary>
    Arm = 1,

    /// <summary>Beats up and down, with an amplitude that grows with the distance from its pivot to the side.</summary>
    Wing = 2,

    /// <summary>Rotates permanently around the vertical axis of its pivot.</summary>
    Turning = 3,

    /// <summary>Moves up and down.</summary>
    Floating = 4,

    /// <summary>Doesn't move.</summary>
    Still = 5,

    /// <summary>Waves, with an amplitude that grows with the distance from its pivot.</summary>
    Cloth = 6,

    /// <summary>Recoils in an attack.</summary>
    Gun = 7,

    /// <summary>For buildings: turns around the vertical axis of its pivot towards the target.</summary>
    Aiming = 8,

    /// <summary>Blinks and looks around in close-up pictures. Its pivot is its centre.</summary>
    Eye = 9,

    /// <summary>For grass: doesn't move by itself, but bends in the direction and with the strength that its instance sets.</summary>
    Bending = 10,
}
