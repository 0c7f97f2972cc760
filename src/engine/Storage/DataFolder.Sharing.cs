namespace Hollin;

// The same program may run twice on one folder.
public sealed partial class DataFolder
{
    const string usersFile = "in-use";

    FileStream? place;

    /// <summary>Shows others who join that this program uses the folder, until it ends.</summary>
    public void Join()
    {
        place ??= OpenUsers(FileShare.ReadWrite);
        if (place != null && !IsShared())
            DeleteLeftovers();
    }

    /// <summary>Has another program joined that still runs?</summary>
    public bool IsShared()
    {
        if (place == null)
            return false;
        place.Dispose();
        bool isAlone;
        using (var all = OpenUsers(FileShare.None))
            isAlone = all != null;
        // Others look too, for a moment.
        for (int attempt = 0; (place = OpenUsers(FileShare.ReadWrite)) == null && attempt < 50; attempt++)
            Thread.Sleep(1);
        return !isAlone;
    }

    /// <summary>The system gives up the file when the program dies.</summary>
    FileStream? OpenUsers(FileShare share)
    {
        if (path == null)
            return null;
        try
        {
            MakeFolder(path);
            return File.Open(Path.Combine(path, usersFile), FileMode.OpenOrCreate, FileAccess.ReadWrite, share);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>What a program was writing when it was killed.</summary>
    void DeleteLeftovers()
    {
        foreach (string file in Directory.EnumerateFiles(path!, "*.new", SearchOption.AllDirectories))
            // A server's have no number.
            if (int.TryParse(Path.GetExtension(Path.GetFileNameWithoutExtension(file)).TrimStart('.'), out _))
                DeleteQuietly(file);
    }
}
