using System.Text;

namespace Hollin;

/// <summary>
/// The files that the program keeps for this player. A file is always replaced whole, so that neither a crash nor a full
/// disk leaves half of one. Without a <see cref="folder"/> everything stays in memory, as tests want it. Any thread.
/// </summary>
public sealed partial class DataFolder
{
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
    public bool Write(string name, ReadOnlySpan<byte> data)
    {
        string? file = FileOf(name);
        lock (turn)
        {
            if (file == null)
            {
                memory[name] = data.ToArray();
                return true;
            }
            // Another game may write the same file at this moment.
            string beside = $"{file}.{Environment.ProcessId}.new";
            try
            {
                MakeFolder(Path.GetDirectoryName(file)!);
                using (var stream = new FileStream(beside, OptionsFor(FileMode.Create)))
                {
                    stream.Write(data);
                    stream.Flush(flushToDisk: true);
                }
                File.Move(beside, file, overwrite: true);
                return true;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Report(Explain(e, file), e);
                DeleteQuietly(beside);
                return false;
            }
        }
    }

    public bool Write(string name, string text) => Write(name, Encoding.UTF8.GetBytes(text));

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

    public void Delete(string name)
    {
        string? file = FileOf(name);
        lock (turn)
        {
            if (file == null)
                memory.Remove(name);
            else
                DeleteQuietly(file);
        }
    }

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

    /// <summary>Moves a file that cannot be understood out of the way, so that nothing in it is lost, and reports it.</summary>
    /// <param name="place">The value in it that is wrong, if only one is.</param>
    public void SetAside(string name, string reason, string? place = null)
    {
        if (Read(name) is not { } broken)
            return;
        string kept = $"{name}.broken";
        for (int i = 2; Read(kept) != null; i++)
            kept = $"{name}.broken{i}";
        if (!Write(kept, broken))
            return;
        Delete(name);
        // Parsers explain themselves to programmers.
        Log.Info($"{name}: {reason}");
        string where = string.IsNullOrEmpty(place) ? "" : $" at \"{place}\"";
        Report($"{FileOf(name) ?? name} was damaged{where}. The game goes on without it; the old file is kept as {Path.GetFileName(kept)}.", null);
    }

    /// <summary>For those who keep files of their own in this folder: the player reads the sentence like the others.</summary>
    public void Tell(string trouble) => Report(trouble, null);

    string? FileOf(string name)
    {
        if (name.Length == 0 || Path.IsPathRooted(name) || name.Split('/', '\\').Contains(".."))
            throw new ArgumentException($"\"{name}\" is no name inside the data folder.");
        return path == null ? null : Path.Combine(path, name);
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
            return $"The disk is full, so {Path.GetFileName(file)} could not be saved. Free some space; what was saved before is still there.";
        return $"{file} could not be saved. Make the folder writable, or start the game with another one: --data FOLDER.";
    }

    void Report(string sentence, Exception? cause)
    {
        Log.Warning(cause == null ? sentence : $"{sentence} ({cause.Message})");
        post(() => TroubleFound?.Invoke(sentence));
    }

    static void DeleteQuietly(string file)
    {
        try
        {
            if (File.Exists(file))
                File.Delete(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{file} could not be deleted. ({e.Message})");
        }
    }
}
