namespace Orrery.Gameplay;

public struct DropZoneData : IStructComponent
{
    public float range;
    public float2 fromToTime;
    public int2 fromToValue;
}
