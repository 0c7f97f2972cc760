using Cindermoor.Interop;
using Hollin;

namespace Orrery.UI;

/// <summary>How a kind of battle is called and shown, wherever it appears.</summary>
/// <param name="group">The people of its picture, under <c>content/look/groups/</c>.</param>
public sealed record GameModeLook(GameMode mode, string icon, string group, TextRef name, TextRef shortText, TextRef text)
{
    static readonly GameModeLook[] all =
    [
        Make(GameMode.Default, "SwordCross", "ranked", "Mode.Ranked"),
        Make(GameMode.Arcade, "DiceMultiple", "arcade", "Mode.Arcade"),
        Make(GameMode.Public, "SailBoat", "open", "Mode.Open"),
        Make(GameMode.Private, "AccountMultiple", "friends", "Mode.Private"),
    ];

    /// <summary>In the order in which they are offered.</summary>
    public static IReadOnlyList<GameModeLook> modes => all;

    public static GameModeLook Of(GameMode mode) => Array.Find(all, look => look.mode == mode) ?? all[0];

    static GameModeLook Make(GameMode mode, string icon, string group, string key)
        => new(mode, icon, group, new TextRef(key), new TextRef(key + ".Short"), new TextRef(key + ".Text"));
}
