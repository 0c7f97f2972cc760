using System.Net;
using System.Net.Sockets;
using Backend.Referees;

namespace Backend;

public sealed class LocalBackendOptions
{
    public const string UsualNewPlayer = "new-player";

    /// <summary>The port of servers for others: the same each time, for routers and for those who have kept the address.</summary>
    public const int UsualPort = 5460;

    /// <summary>As <see cref="Host"/>, for the players of all machines, by both kinds of addresses where the system knows them.</summary>
    public static IPAddress Everyone => Socket.OSSupportsIPv6 ? IPAddress.IPv6Any : IPAddress.Any;

    /// <summary>Holds the authored configuration, see content/backend.</summary>
    public required string ContentFolder { get; init; }

    /// <summary>The file there that says what a new account begins with.</summary>
    public string NewPlayer { get; init; } = UsualNewPlayer;

    /// <summary>Holds the players. It is created when it is missing.</summary>
    public required string DataFolder { get; init; }

    /// <summary>Beside the players' file, to go back to when that is damaged.</summary>
    public bool KeepsCopy { get; init; }

    /// <summary>
    /// The players of this machine only, unless another address is given. Then it serves https, with a certificate of its own
    /// whose fingerprint is part of <see cref="LocalBackend.Address"/>.
    /// </summary>
    public IPAddress Host { get; init; } = IPAddress.Loopback;

    /// <summary>The name or address by which others reach a server that isn't for this machine alone. Null finds the one in the local network.</summary>
    public string? PublicHost { get; init; }

    /// <summary>0 takes the port of the last run when it is free, else any.</summary>
    public int Port { get; init; }

    /// <summary>So many accounts may be made from one address of another machine; 0 for any number.</summary>
    public int NewPlayersPerHour { get; init; } = 20;

    /// <summary>Gets what the server has to say, from any thread. Tokens and message bodies are never part of it.</summary>
    public Action<LogLevel, string> Log { get; init; } = (_, _) => { };

    /// <summary>
    /// Plays matches again where players' words aren't enough. Null believes them: for the own server of a game that nobody else
    /// uses. The server ends it when it closes.
    /// </summary>
    public IReferee? Referee { get; init; }

    /// <summary>Gets a sentence for whoever sits at this machine when the disk takes nothing, from any thread.</summary>
    public Action<string> TroubleFound { get; init; } = _ => { };

    /// <summary>Others than the own player of one game.</summary>
    internal bool HasStrangers => Referee is not null;

    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>Delays, failures and outages on demand.</summary>
    public FaultPlan Faults { get; init; } = new();
}
