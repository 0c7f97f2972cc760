namespace Hollin;

/// <summary>The phases of a frame in their order. Posted work and awaited tasks continue just before Update.</summary>
public enum FramePhase
{
    Input,
    Update,
    LateUpdate,
    Draw,
    End,
}
