using System.Collections.Concurrent;
using Trellic.Buffer;

namespace Trellic.Tracker;

/// <summary><c>TrellicTrackerBuilder.Create().SetRemote(host, token, secret, secure: true).Build("game", folder)</c></summary>
public sealed class TrellicTrackerBuilder : TrellicTrackerBuilder.IRemoteSetter, TrellicTrackerBuilder.ITrackerBuilder
{
    // One buffer for each folder and host: two would upload each other's files.
    static readonly ConcurrentDictionary<TrellicBufferArgs, ITrellicBuffer> Buffers = [];

    string host = "",
        token = "",
        secret = "";
    bool secure;

    public interface IRemoteSetter
    {
        /// <param name="host">Name or address of the host, optionally with a port.</param>
        /// <param name="secure">False is only allowed for collectors on this machine.</param>
        ITrackerBuilder SetRemote(string host, string token, string secret, bool secure);
    }

    public interface ITrackerBuilder
    {
        /// <param name="logPath">The folder for events that wait for their upload. Null keeps them in memory.</param>
        IEventTracker Build(string app, string? logPath);
    }

    TrellicTrackerBuilder() { }

    public static IRemoteSetter Create() => new TrellicTrackerBuilder();

    public ITrackerBuilder SetRemote(string host, string token, string secret, bool secure)
    {
        ArgumentNullException.ThrowIfNull(host);
        ArgumentNullException.ThrowIfNull(token);
        ArgumentNullException.ThrowIfNull(secret);
        this.host = host;
        this.token = token;
        this.secret = secret;
        this.secure = secure;
        return this;
    }

    public IEventTracker Build(string app, string? logPath) =>
        new TrellicTracker(Buffers.GetOrAdd(new TrellicBufferArgs(logPath, host, token, secret, secure), CreateBuffer), app);

    static ITrellicBuffer CreateBuffer(TrellicBufferArgs args) =>
        args.Directory == null
            ? new TrellicMemoryBuffer(args)
            : new TrellicFileBuffer(Directory.CreateDirectory(Path.Combine(args.Directory, args.FolderName)), args);
}
