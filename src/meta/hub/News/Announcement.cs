namespace Orrery.Meta;

/// <param name="image">The downloader's, which keeps it; black when there is none.</param>
public readonly record struct Announcement(Interop.Announcement data, Picture image)
{
    public bool IsViewed() => AnnouncementsLocalData.IsViewed(data.Id);

    public void MarkAsViewed() => AnnouncementsLocalData.MarkAsViewed(data.Id);
}
