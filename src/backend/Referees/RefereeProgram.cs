using System.Collections.Concurrent;
using System.ComponentModel;
using System.Diagnostics;
using Google.Protobuf;

namespace Backend.Referees;

/// <summary>
/// Referees in processes of their own, below the server's in rank: calls are answered as quickly as without them. Each reads tasks
/// from its input and writes answers to its output. They start when they are needed, and end when they aren't.
/// </summary>
public sealed class RefereeProgram(string file, IReadOnlyList<string> arguments) : IReferee
{
    // A busy machine may take long for it, but no match costs so much.
    static readonly TimeSpan LongestWait = TimeSpan.FromMinutes(5),
        MostWork = TimeSpan.FromSeconds(60),
        LongestRest = TimeSpan.FromMinutes(2),
        WatchInterval = TimeSpan.FromSeconds(1);

    const long MostBytes = 1536L * 1024 * 1024;

    readonly ConcurrentStack<Process> resting = new();
    long plays;

    public int Places { get; init; } = Math.Max(1, Environment.ProcessorCount / 2);

    public async Task<RefereeAnswer> PlayAsync(RefereeTask match, CancellationToken cancellation)
    {
        var process = TakeOrStart();
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
        limit.CancelAfter(LongestWait);
        // Pipes don't listen to a token; they end with the process.
        using var end = limit.Token.Register(() => End(process));
        try
        {
            var before = process.TotalProcessorTime;
            await using var watch = new Timer(_ => EndWhenTooMuch(process, before + MostWork), null, WatchInterval, WatchInterval);
            var answer = await Task.Run(
                () =>
                {
                    match.WriteDelimitedTo(process.StandardInput.BaseStream);
                    process.StandardInput.BaseStream.Flush();
                    return RefereeAnswer.Parser.ParseDelimitedFrom(process.StandardOutput.BaseStream);
                },
                CancellationToken.None
            );
            // What an input that has ended looks like.
            if (answer.Fault.Length == 0 && answer.Statistics is null)
                throw new IOException("It has said nothing.");
            Rest(process);
            return answer;
        }
        catch (Exception fault) when (fault is IOException or InvalidProtocolBufferException or InvalidOperationException)
        {
            End(process);
            cancellation.ThrowIfCancellationRequested();
            throw new RefereeException(limit.IsCancellationRequested ? "The referee took too long." : $"The referee has ended: {fault.Message}", fault);
        }
    }

    public async Task<string> FindVersionAsync() => (await PlayAsync(new RefereeTask { AsksVersion = true }, CancellationToken.None)).Version;

    public ValueTask DisposeAsync()
    {
        while (resting.TryPop(out var process))
            End(process);
        return default;
    }

    Process TakeOrStart()
    {
        while (resting.TryPop(out var known))
            if (!known.HasExited)
                return known;
        try
        {
            var start = new ProcessStartInfo(file, arguments) { RedirectStandardInput = true, RedirectStandardOutput = true };
            // PERF: no measuring before code is compiled for good. It takes half of the time of a process that plays a few matches.
            start.Environment["DOTNET_TieredPGO"] = "0";
            var process = Process.Start(start)!;
            LowerRank(process);
            return process;
        }
        catch (Win32Exception fault)
        {
            throw new RefereeException($"{file} does not start: {fault.Message}", fault);
        }
    }

    static void LowerRank(Process process)
    {
        try
        {
            process.PriorityClass = ProcessPriorityClass.BelowNormal;
        }
        catch (Exception fault) when (fault is Win32Exception or InvalidOperationException)
        {
            // It plays all the same.
        }
    }

    void Rest(Process process)
    {
        resting.Push(process);
        long play = Interlocked.Increment(ref plays);
        _ = Task.Delay(LongestRest).ContinueWith(_ => EndIdle(play), TaskScheduler.Default);
    }

    void EndIdle(long lastPlay)
    {
        if (Interlocked.Read(ref plays) != lastPlay)
            return;
        while (resting.TryPop(out var process))
            End(process);
    }

    static void EndWhenTooMuch(Process process, TimeSpan mostWork)
    {
        try
        {
            process.Refresh();
            if (process.WorkingSet64 > MostBytes || process.TotalProcessorTime > mostWork)
                End(process);
        }
        catch (InvalidOperationException)
        {
            // It has ended.
        }
    }

    static void End(Process process)
    {
        try
        {
            process.Kill();
            process.Dispose();
        }
        catch (Exception fault) when (fault is InvalidOperationException or Win32Exception)
        {
            // It has ended by itself.
        }
    }
}
