using System.Text.RegularExpressions;

namespace Orrery.Gameplay;

/// <summary>Ids of triggers, folders and locations: a number within the map, and the map's own behind it.</summary>
public static partial class ConditionExt
{
    public static ulong SetLocalId(uint localId, uint staticId) => (ulong)localId << 32 | staticId;

    public static uint GetLocalId(ulong id) => (uint)(id >> 32);

    /// <summary>Colours what stands between back quotes, which stay.</summary>
    public static string ColorTags(string text) => Quoted().Replace(text, "`<color=#3e9ac7>$1</color>`");

    [GeneratedRegex("`(.*?)`")]
    private static partial Regex Quoted();
}
