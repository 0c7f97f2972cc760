namespace Hollin;

public sealed partial class Engine
{
    Preferences? ownPreferences;

    /// <summary>This player's files. Set its folder first thing, or nothing outlives the program.</summary>
    public DataFolder data { get; } = new();

    public Preferences preferences => ownPreferences ??= new Preferences(data);
}
