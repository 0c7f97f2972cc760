namespace Orrery.Gameplay;

public struct DropZoneTimer : IStructComponent
{
    /// <summary>Seconds until the next drop.</summary>
    public float value;
}
