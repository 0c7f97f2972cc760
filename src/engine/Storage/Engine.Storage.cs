namespace Hollin;

public sealed partial class Engine
{
    DataFolder? ownData;
    Preferences? ownPreferences;

    /// <summary>The player's files. Set the folder before anything else, or nothing is stored.</summary>
    public DataFolder data => ownData ??= new DataFolder(frame.Post);

    public Preferences preferences => ownPreferences ??= new Preferences(data);
}
