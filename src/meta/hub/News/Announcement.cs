namespace Orrery.Meta;

/// <summary>A piece of news.</summary>
public readonly record struct Announcement(Interop.Announcement data)
{
    public bool IsViewed() => AnnouncementsLocalData.IsViewed(data.Id);
    public void MarkAsViewed() => AnnouncementsLocalData.MarkAsViewed(data.Id);
}
