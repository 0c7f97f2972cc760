using Hollin.Look;
using Hollin.Modelling;

namespace Orrery.Views;

/// <summary>A cell of ground. Different kinds blend into each other. Plants are added automatically.</summary>
public sealed class GroundTile : MapTile
{
    public GroundKind ground;
}

/// <summary>A wreck or a skeleton, seen from the other side in the eastern half of the map.</summary>
public sealed class LandmarkTile : MapTile
{
    public required ModelAsset? model;

    /// <summary>Degrees; 0 looks north, 90 east.</summary>
    public float yaw;

    public float scale = 1f;
}
