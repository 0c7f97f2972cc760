namespace Hollin.Tests;

/// <summary>A temporary content folder, deleted after the test.</summary>
public sealed class ContentFixture : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("hollin").FullName;

    public Assets assets { get; }

    public ContentFixture(params (string path, string text)[] files)
    {
        foreach (var (path, text) in files)
        {
            string file = Path.Combine(folder, path);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, text);
        }
        assets = new Assets(folder);
    }

    public void Dispose() => Directory.Delete(folder, recursive: true);
}
