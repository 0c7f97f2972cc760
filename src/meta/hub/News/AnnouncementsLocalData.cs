namespace Orrery.Meta;

/// <summary>Which news have been seen on this device, whoever was playing.</summary>
public sealed class AnnouncementsLocalData
{
    public HashSet<long> viewedAnnouncements { get; set; } = [];

    public static bool IsViewed(long id) => Load().viewedAnnouncements.Contains(id);

    public static void MarkAsViewed(long id)
    {
        var data = Load();
        if (data.viewedAnnouncements.Add(id))
            data.Save();
    }

    public static AnnouncementsLocalData Load() => StoredJson.Read<AnnouncementsLocalData>(Constants.PREF_ANNOUNCEMENTS_VIEWED) ?? new();

    void Save() => StoredJson.Write(Constants.PREF_ANNOUNCEMENTS_VIEWED, this);
}
