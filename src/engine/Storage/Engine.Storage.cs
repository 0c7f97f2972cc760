namespace Hollin;

public sealed partial class Engine
{
    DataFolder? ownData;
    Preferences? ownPreferences;

    /// <summary>This player's files. Set its folder first thing, or nothing outlives the program.</summary>
    public DataFolder data => ownData ??= new DataFolder(frame.Post);

    public Preferences preferences => ownPreferences ??= new Preferences(data);
}
