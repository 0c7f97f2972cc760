using System.Diagnostics;

namespace Orrery.Benchmarks.Faults;

/// <summary>A disk that takes nothing more, and folders that belong to somebody else or are gone.</summary>
static class Disks
{
    const int megabytes = 24;

    public static readonly Trial[] all =
    [
        new("disk", "the disk is full", Full),
        new("disk", "the folder is read-only", static place => Locked(place, "a+rX,a-w")),
        new("disk", "the folder is somebody else's", static place => Locked(place, "go-rwx")),
        new("disk", "the folder is deleted while one plays", Deleted),
        new("disk", "there is no folder for passing files", NoPassingFiles),
    ];

    static string Full(Place place)
    {
        string disk = Path.Combine(place.Folder, "disk"),
            data = Path.Combine(disk, "data"),
            filling = Path.Combine(disk, "filling");
        Directory.CreateDirectory(disk);
        Run("mount", "-t", "tmpfs", "-o", $"size={megabytes}m", "none", disk);
        try
        {
            Place.Copy(place.Data, data);
            Holdings held;
            string read;
            using (var game = new StartedGame(place.Game, data, []))
            {
                game.Reaches("MainScreen");
                game.Succeed("upgrade");
                Fill(filling);
                game.Order("upgrade");
                if (game.Await("refused", "done").Kind == "done")
                    throw new FaultException("an upgrade was confirmed that could not be saved");
                read = game.Await("reads").Text;
                if (!read.Contains("Free some space", StringComparison.Ordinal))
                    throw new FaultException($"the player reads {read}");
                File.Delete(filling);
                game.Succeed("upgrade");
                held = game.Held!;
                Fill(filling);
                game.Close();
            }
            using (var game = new StartedGame(place.Game, data, []))
                Trial.ExpectGoodEnd(game, held, "Free some space");
            File.Delete(filling);
            using (var game = new StartedGame(place.Game, data, []))
                Trial.ExpectGoodEnd(game, held, "Free some space");
            return read;
        }
        finally
        {
            Run("umount", "-l", disk);
        }
    }

    static void Fill(string file)
    {
        try
        {
            using var stream = File.Create(file, bufferSize: 0);
            for (byte[] block = new byte[4096]; ; )
                stream.Write(block);
        }
        catch (IOException)
        {
            // That was the aim.
        }
    }

    static string Locked(Place place, string mode)
    {
        string[] launcher = [];
        (string, string)[] variables = [];
        // Nothing is locked for root, so somebody else plays; he needs to see the screen.
        if (Environment.IsPrivilegedProcess)
        {
            launcher = ["setpriv", "--reuid=65534", "--regid=65534", "--clear-groups"];
            Run("chmod", "a+rX", Path.GetDirectoryName(place.Folder)!, place.Folder);
            if (FindPermit() is { } own)
            {
                string permit = Path.Combine(place.Folder, "permit");
                File.Copy(own, permit, overwrite: true);
                Run("chmod", "a+r", permit);
                variables = [("XAUTHORITY", permit)];
            }
        }
        Run("chmod", "-R", mode, place.Data);
        try
        {
            using var game = new StartedGame(place.Game, place.Data, launcher, variables);
            return Trial.ExpectGoodEnd(game, place.Sound, "data");
        }
        finally
        {
            Run("chmod", "-R", "u+rwX", place.Data);
        }
    }

    /// <summary>What opens the screen to whoever has it. Null where it is open to the whole machine.</summary>
    static string? FindPermit()
    {
        string? named = Environment.GetEnvironmentVariable("XAUTHORITY");
        string file = string.IsNullOrEmpty(named)
            ? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile, Environment.SpecialFolderOption.DoNotVerify), ".Xauthority")
            : named;
        return File.Exists(file) ? file : null;
    }

    static string Deleted(Place place)
    {
        using (var game = place.Start())
        {
            game.Reaches("MainScreen");
            Directory.Delete(place.Data, recursive: true);
            game.Order("upgrade");
            if (game.Await("refused", "done").Kind == "done")
                throw new FaultException("an upgrade was confirmed that could not be saved");
            game.Await("reads");
            game.Close();
            return string.Join(' ', game.Read);
        }
    }

    static string NoPassingFiles(Place place)
    {
        using var game = place.Start(("TMPDIR", Path.Combine(place.Folder, "none")));
        return Trial.ExpectGoodEnd(game, place.Sound, "none");
    }

    static void Run(string program, params string[] words)
    {
        using var process = Process.Start(new ProcessStartInfo(program, words) { RedirectStandardError = true })!;
        string trouble = process.StandardError.ReadToEnd();
        process.WaitForExit();
        if (process.ExitCode != 0)
            throw new FaultException($"not tried: {trouble.Trim()}");
    }
}
