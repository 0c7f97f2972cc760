using Hollin;
using Trellic.Event;

namespace Trellic.Buffer;

/// <summary>
/// Events wait in files, a line each, over restarts of the program. Each upload begins a new file; a file goes when the
/// collector has taken it.
/// </summary>
public sealed class TrellicFileBuffer : ITrellicBuffer
{
    /// <summary>Where no collector answers for weeks, the oldest files go.</summary>
    public const long mostBytes = 20 << 20;

    readonly DirectoryInfo directory;
    readonly TrellicBufferArgs args;
    readonly Lock turn = new();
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
        // One after the other, so that a file tells what happened in its order.
        lock (turn)
            return lastAppend = lastAppend.ContinueWith(_ => Write(data), CancellationToken.None, TaskContinuationOptions.None, TaskScheduler.Default);
    }

    public async Task FlushLines()
    {
        foreach (var file in Rotate())
            if (await ReadLines(file) is { } lines && (lines.Length == 0 || await args.Upload(lines)))
                Try(file.Delete);
    }

    /// <summary>Waits for what is being written. A later event begins a new file.</summary>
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

    /// <summary>The files that are complete now.</summary>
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
                if (bytes > mostBytes)
                    file.Delete();
                else
                    files.Add(file);
            }
        });
        files.Reverse();
        return files;
    }

    /// <returns>Null when somebody else has the file: another game on the same folder writes to it.</returns>
    static async Task<byte[]?> ReadLines(FileInfo file)
    {
        try
        {
            using var stream = new FileStream(file.FullName, FileMode.Open, FileAccess.Read, FileShare.Read);
            byte[] bytes = new byte[stream.Length];
            await stream.ReadExactlyAsync(bytes);
            // A program that was killed leaves half a line.
            return bytes[..(Array.LastIndexOf(bytes, (byte)'\n') + 1)];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    // Nobody misses an event so much that the game should stop for it.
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
