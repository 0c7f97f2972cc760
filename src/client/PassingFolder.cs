namespace Client;

/// <summary>A new folder that goes with the program.</summary>
sealed class PassingFolder : IDisposable
{
    public readonly string path = Directory.CreateTempSubdirectory("cindermoor-").FullName;

    public void Dispose()
    {
        // Systems tidy up such folders themselves, also while a program runs.
        if (Directory.Exists(path))
            Directory.Delete(path, recursive: true);
    }
}
