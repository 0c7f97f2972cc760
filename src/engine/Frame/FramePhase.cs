namespace Hollin;

/// <summary>The steps of a frame, in their order. Posted work and awaited tasks go on just before Update.</summary>
public enum FramePhase
{
    Input,
    Update,
    LateUpdate,
    Draw,
    End,
}
