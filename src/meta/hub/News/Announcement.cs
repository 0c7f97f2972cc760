namespace Orrery.Meta;

/// <param name="image">Owned by the downloader's cache; black if missing.</param>
public readonly record struct Announcement(Interop.Announcement data, Picture image)
{
    public bool IsViewed() => AnnouncementsLocalData.IsViewed(data.Id);

    public void MarkAsViewed() => AnnouncementsLocalData.MarkAsViewed(data.Id);
}
