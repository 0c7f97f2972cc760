using System.Text;

namespace Hollin;

/// <summary>
/// The files that the program keeps for this player. A file is always replaced whole, so that neither a crash nor a full
/// disk leaves half of one. Without a <see cref="folder"/> everything stays in memory, as tests want it. Any thread.
/// </summary>
public sealed partial class DataFolder
{
    // Seconds. Whoever copies a file here from a slow disk writes more of it meanwhile.
    const double longestPause = 10;

    readonly Lock turn = new();
    readonly Dictionary<string, byte[]> memory = new(StringComparer.Ordinal);
    readonly Action<Action> post;
    string? path;

    /// <param name="post">Where <see cref="TroubleFound"/> is raised; null stands for the thread that had the trouble.</param>
    public DataFolder(Action<Action>? post = null) => this.post = post ?? (static raise => raise());

    /// <summary>Set it before the first use; nothing is written anywhere until then.</summary>
    public string? folder
    {
        get => path;
        set => path = value == null ? null : Path.GetFullPath(value);
    }

    /// <summary>Raised with a sentence for the player when something could not be read or saved; the engine's on the main thread.</summary>
    public event Action<string>? TroubleFound;

    /// <summary>The usual place for this user's files of a program.</summary>
    public static string ForUser(string program)
    {
        string home = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
        return home.Length > 0 ? Path.Combine(home, program) : Path.Combine(AppContext.BaseDirectory, "data");
    }

    /// <summary>Null when there is no such file, or when it cannot be read, which is reported.</summary>
    /// <param name="name">May contain "/" for folders, but no way out of the data folder.</param>
    public byte[]? Read(string name)
    {
        string? file = FileOf(name);
        lock (turn)
        {
            if (file == null)
                return memory.GetValueOrDefault(name);
            try
            {
                return File.Exists(file) ? File.ReadAllBytes(file) : null;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Report($"{file} cannot be read. Check that you may open it.", e);
                return null;
            }
        }
    }

    /// <summary>Replaces the file. False when that failed, which is reported; the file is then as it was.</summary>
    public bool Write(string name, ReadOnlySpan<byte> data) => Write([(name, data.ToArray())]);

    public bool Write(string name, string text) => Write(name, Encoding.UTF8.GetBytes(text));

    /// <summary>Replaces files that belong together: none of them when the disk hasn't room for all.</summary>
    public bool Write(params ReadOnlySpan<(string name, byte[] data)> files)
    {
        lock (turn)
        {
            var written = new List<(string beside, string file)>();
            string? at = null;
            try
            {
                foreach (var (name, data) in files)
                    if ((at = FileOf(name)) == null)
                        memory[name] = data;
                    else
                        written.Add((WriteBeside(at, data), at));
                foreach (var (beside, file) in written)
                    File.Move(beside, at = file, overwrite: true);
                return true;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Report(Explain(e, at!), e);
                foreach (var (beside, _) in written)
                    DeleteQuietly(beside);
                return false;
            }
        }
    }

    /// <summary>Adds to the end of the file, for journals. False when that failed, which is reported.</summary>
    public bool Append(string name, ReadOnlySpan<byte> data)
    {
        string? file = FileOf(name);
        lock (turn)
        {
            if (file == null)
            {
                memory[name] = [.. memory.GetValueOrDefault(name) ?? [], .. data];
                return true;
            }
            try
            {
                MakeFolder(Path.GetDirectoryName(file)!);
                using var stream = new FileStream(file, OptionsFor(FileMode.Append));
                stream.Write(data);
                return true;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Report(Explain(e, file), e);
                return false;
            }
        }
    }

    /// <returns>False when it is still there.</returns>
    public bool Delete(string name)
    {
        string? file = FileOf(name);
        lock (turn)
        {
            if (file != null)
                return DeleteQuietly(file);
            memory.Remove(name);
            return true;
        }
    }

    /// <summary>Another program may still be writing it. What cannot be understood now may be whole in a moment.</summary>
    public bool IsFresh(string name) => FileOf(name) is { } file && Math.Abs((DateTime.UtcNow - File.GetLastWriteTimeUtc(file)).TotalSeconds) < longestPause;

    /// <summary>The names of all files that begin so, in order.</summary>
    public string[] List(string start = "")
    {
        lock (turn)
        {
            var all =
                path == null ? memory.Keys
                : !Directory.Exists(path) ? []
                : Directory
                    .EnumerateFiles(path, "*", SearchOption.AllDirectories)
                    .Select(f => Path.GetRelativePath(path, f).Replace('\\', '/'))
                    .Where(f => !f.EndsWith(".new", StringComparison.Ordinal));
            return [.. all.Where(n => n.StartsWith(start, StringComparison.Ordinal)).Order(StringComparer.Ordinal)];
        }
    }

    /// <summary>Renames a file that cannot be understood, so that nothing in it is lost, and reports it.</summary>
    /// <param name="place">The value in it that is wrong, if only one is.</param>
    public void SetAside(string name, string reason, string? place = null)
    {
        // Parsers explain themselves to programmers.
        Log.Info($"{name}: {reason}");
        string where = string.IsNullOrEmpty(place) ? "" : $" at \"{place}\"",
            file = FileOf(name) ?? name;
        try
        {
            string kept = Path.GetFileName(MoveAside(name));
            Report($"{file} was damaged{where}. The game goes on without it; the old file is kept as {kept}.", null);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Report($"{file} is damaged{where}. The game goes on without it, and left it where it is: the folder is not writable.", e);
        }
    }

    /// <summary>For those who keep files of their own in this folder: the player reads the sentence like the others.</summary>
    public void Tell(string trouble) => Report(trouble, null);

    string? FileOf(string name)
    {
        if (name.Length == 0 || Path.IsPathRooted(name) || name.Split('/', '\\').Contains(".."))
            throw new ArgumentException($"\"{name}\" is no name inside the data folder.");
        return path == null ? null : Path.Combine(path, name);
    }

    /// <returns>Its new name.</returns>
    string MoveAside(string name)
    {
        lock (turn)
        {
            string kept = $"{name}.broken";
            for (int i = 2; memory.ContainsKey(kept) || File.Exists(FileOf(kept)); i++)
                kept = $"{name}.broken{i}";
            // Takes no room on a full disk.
            if (FileOf(name) is { } file)
                File.Move(file, FileOf(kept)!);
            else if (memory.Remove(name, out byte[]? broken))
                memory[kept] = broken;
            return kept;
        }
    }

    // Another game may write the same file at this moment.
    static string WriteBeside(string file, byte[] data)
    {
        string beside = $"{file}.{Environment.ProcessId}.new";
        MakeFolder(Path.GetDirectoryName(file)!);
        try
        {
            using var stream = new FileStream(beside, OptionsFor(FileMode.Create));
            stream.Write(data);
            stream.Flush(flushToDisk: true);
            return beside;
        }
        catch
        {
            DeleteQuietly(beside);
            throw;
        }
    }

    // Only this user may read them: sign-in tokens lie here.
    static FileStreamOptions OptionsFor(FileMode mode) =>
        OperatingSystem.IsWindows()
            ? new FileStreamOptions { Mode = mode, Access = FileAccess.Write }
            : new FileStreamOptions
            {
                Mode = mode,
                Access = FileAccess.Write,
                UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite,
            };

    static void MakeFolder(string folder)
    {
        if (OperatingSystem.IsWindows())
            Directory.CreateDirectory(folder);
        else
            Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    static string Explain(Exception e, string file)
    {
        const int diskFullOnUnix = 28,
            diskFullOnWindows = unchecked((int)0x80070070);
        if (e.HResult is diskFullOnUnix or diskFullOnWindows)
            return $"The disk is full, so {file} could not be saved. Free some space; what was saved before is still there.";
        return $"{file} could not be saved. Make the folder writable, or start the game with another one: --data FOLDER.";
    }

    void Report(string sentence, Exception? cause)
    {
        Log.Warning(cause == null ? sentence : $"{sentence} ({cause.Message})");
        post(() => TroubleFound?.Invoke(sentence));
    }

    static bool DeleteQuietly(string file)
    {
        try
        {
            if (File.Exists(file))
                File.Delete(file);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{file} could not be deleted. ({e.Message})");
            return false;
        }
    }
}
