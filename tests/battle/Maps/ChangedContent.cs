using Hollin;

namespace Orrery.Tests.Maps;

/// <summary>A copy of the game's content whose files tests can damage.</summary>
sealed class ChangedContent : IDisposable
{
    public readonly string folder = Directory.CreateTempSubdirectory("content").FullName;

    public ChangedContent(string source)
    {
        foreach (string file in Directory.EnumerateFiles(source, "*", SearchOption.AllDirectories))
        {
            string copy = Path.Combine(folder, Path.GetRelativePath(source, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            // PERF: twice as fast as copying 700 files.
            File.CreateSymbolicLink(copy, file);
        }
    }

    public void Write(string path, string text)
    {
        // The game's own file stays as it is.
        File.Delete(Path.Combine(folder, path));
        File.WriteAllText(Path.Combine(folder, path), text);
    }

    public void Replace(string path, string old, string text)
    {
        string before = File.ReadAllText(Path.Combine(folder, path));
        Assert.Contains(old, before);
        Write(path, before.Replace(old, text));
    }

    public void Dispose() => Directory.Delete(folder, recursive: true);
}
