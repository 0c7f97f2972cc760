using Backend.Accounts;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Matches;

/// <summary>A person's place in a match. The match guards it.</summary>
internal sealed class Seat(Player player, int number)
{
    public Player Player => player;

    /// <summary>How the calls of this player are marked, from 1; 0 for those who only watch.</summary>
    public int Number => number;

    public bool Plays => number > 0;
    public Connection? Connection { get; set; }
    public ITimer? Absence { get; set; }

    /// <summary>He has been away for too long, or has left. The others go on without him.</summary>
    public bool IsGone { get; set; }

    /// <summary>What he has sent again after a break is known already.</summary>
    public int LastCall { get; set; }

    public int SentPackets { get; set; }
    public int ElixirId { get; set; }
    public BattleStatistics? Statistics { get; set; }
    public BattleFinishMatchRequest? Report { get; set; }
    public BattleFinishMatchResponse? Verdict { get; set; }
}

/// <summary>The line to a person in a match: how much of it he has heard, and what is meant for him alone.</summary>
internal sealed class Connection
{
    /// <summary>Place in the match's packets.</summary>
    public int Next { get; set; }

    public Queue<Any> News { get; } = new();
    public SemaphoreSlim Changed { get; } = new(0);

    /// <summary>He has no more to say.</summary>
    public bool HasSaidAll { get; set; }

    /// <summary>Another one has taken its place.</summary>
    public bool IsReplaced { get; set; }
}
