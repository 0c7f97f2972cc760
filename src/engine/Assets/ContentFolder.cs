namespace Hollin;

static class ContentFolder
{
    /// <summary>Searches next to the executable and in the folders above it, then in the working directory and above that.</summary>
    public static string? Find() => Upwards(AppContext.BaseDirectory) ?? Upwards(Environment.CurrentDirectory);

    static string? Upwards(string from)
    {
        for (var at = new DirectoryInfo(from); at != null; at = at.Parent)
            if (Directory.Exists(Path.Combine(at.FullName, "content")))
                return Path.Combine(at.FullName, "content");
        return null;
    }
}
