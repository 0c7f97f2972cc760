namespace Client;

/// <summary>A new folder that goes with the program.</summary>
sealed class PassingFolder : IDisposable
{
    public readonly string path = Directory.CreateTempSubdirectory("cindermoor-").FullName;

    public void Dispose() => Directory.Delete(path, recursive: true);
}
