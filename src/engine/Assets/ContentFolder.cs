namespace Hollin;

static class ContentFolder
{
    /// <summary>Beside the executable or in a folder above it, else in the working directory or above that.</summary>
    public static string? Find() => Upwards(AppContext.BaseDirectory) ?? Upwards(Environment.CurrentDirectory);

    static string? Upwards(string from)
    {
        for (var at = new DirectoryInfo(from); at != null; at = at.Parent)
            if (Directory.Exists(Path.Combine(at.FullName, "content")))
                return Path.Combine(at.FullName, "content");
        return null;
    }
}
