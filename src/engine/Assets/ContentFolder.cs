namespace Hollin;

static class ContentFolder
{
    /// <summary>Beside the executable, else upwards from the working directory, else upwards from the executable.</summary>
    public static string? Find()
    {
        string beside = Path.Combine(AppContext.BaseDirectory, "content");
        return Directory.Exists(beside) ? beside : Upwards(Environment.CurrentDirectory) ?? Upwards(AppContext.BaseDirectory);
    }

    static string? Upwards(string from)
    {
        for (var at = new DirectoryInfo(from); at != null; at = at.Parent)
            if (Directory.Exists(Path.Combine(at.FullName, "content")))
                return Path.Combine(at.FullName, "content");
        return null;
    }
}
