namespace Orrery.Map.Triggers;

/// <summary>Ids of triggers, folders and locations: a number within the map, and the map's own behind it.</summary>
public static partial class ConditionExt
{
    public static ulong SetLocalId(uint localId, uint staticId) => (ulong)localId << 32 | staticId;

    public static uint GetLocalId(ulong id) => (uint)(id >> 32);
}
