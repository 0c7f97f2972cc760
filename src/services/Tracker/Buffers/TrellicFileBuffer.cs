using Hollin;
using Trellic.Event;

namespace Trellic.Buffer;

/// <summary>
/// Keeps events in files, one per line, also between runs of the program. Each upload starts a new file. A file is deleted when the collector has accepted
/// it.
/// </summary>
public sealed class TrellicFileBuffer : ITrellicBuffer
{
    /// <summary>When the collector is unreachable for weeks, the oldest files are deleted.</summary>
    public const long maxBytes = 20 << 20;

    readonly DirectoryInfo directory;
    readonly TrellicBufferArgs args;
    readonly Lock gate = new();
    TrellicBufferWriter writer;
    Task lastAppend = Task.CompletedTask;
    bool hasFailed;

    public TrellicFileBuffer(DirectoryInfo directory, TrellicBufferArgs args)
    {
        (this.directory, this.args) = (directory, args);
        writer = CreateWriter();
    }

    public Task Append(TrellicEventData data)
    {
        // One at a time, so that the events in a file keep their order.
        lock (gate)
            return lastAppend = lastAppend.ContinueWith(_ => Write(data), CancellationToken.None, TaskContinuationOptions.None, TaskScheduler.Default);
    }

    public async Task FlushLines()
    {
        foreach (var file in Rotate())
            if (await ReadLines(file) is { } lines && (lines.Length == 0 || await args.Upload(lines)))
                Try(file.Delete);
    }

    /// <summary>Waits until pending events are written. A later event starts a new file.</summary>
    public void Dispose()
    {
        lastAppend.Wait(TimeSpan.FromSeconds(1));
        writer.Dispose();
    }

    TrellicBufferWriter CreateWriter() => new(Path.Combine(directory.FullName, Guid.NewGuid().ToString()));

    void Write(TrellicEventData data) =>
        Try(() =>
        {
            for (var current = writer; !current.Write(data); current = writer)
                Interlocked.CompareExchange(ref writer, CreateWriter(), current);
        });

    /// <summary>Returns the files that are complete.</summary>
    List<FileInfo> Rotate()
    {
        var files = new List<FileInfo>();
        Interlocked.Exchange(ref writer, CreateWriter()).Dispose();
        Try(() =>
        {
            long bytes = 0;
            foreach (var file in directory.GetFiles().OrderByDescending(static file => file.LastWriteTimeUtc))
            {
                bytes += file.Length;
                if (bytes > maxBytes)
                    file.Delete();
                else
                    files.Add(file);
            }
        });
        files.Reverse();
        return files;
    }

    /// <returns>Null if another game that uses the same folder is writing to the file.</returns>
    static async Task<byte[]?> ReadLines(FileInfo file)
    {
        try
        {
            if (DataFolder.LengthOf(file.FullName) == 0)
                return [];
            using var stream = new FileStream(file.FullName, FileMode.Open, FileAccess.Read, FileShare.Read);
            byte[] bytes = new byte[stream.Length];
            await stream.ReadExactlyAsync(bytes);
            // A killed program can leave an incomplete last line.
            return bytes[..(Array.LastIndexOf(bytes, (byte)'\n') + 1)];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    // Lost events are no reason to stop the game.
    void Try(Action work)
    {
        try
        {
            work();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            if (!hasFailed)
                Log.Warning($"Events cannot be kept in {directory.FullName}: {e.Message}");
            hasFailed = true;
        }
    }
}
