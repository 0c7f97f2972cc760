using Backend.Accounts;
using Cindermoor.Interop;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Matches;

/// <summary>A person's place in a match. The match guards it.</summary>
internal sealed class Seat(Player player, int number, bool isAlone)
{
    public Player Player => player;

    /// <summary>How the calls of this player are marked, from 1; 0 for those who only watch.</summary>
    public int Number => number;

    public bool Plays => number > 0;
    public Connection? Connection { get; set; }

    /// <summary>Runs out when nothing has been heard of him for too long.</summary>
    public ITimer? Patience { get; set; }

    /// <summary>The others wait for him.</summary>
    public bool IsSilent { get; set; }

    /// <summary>He has begun another match, and nothing that he says holds him here.</summary>
    public bool IsLeaving { get; set; }

    /// <summary>He has been away for too long, or has left. The others go on without him.</summary>
    public bool IsGone { get; set; }

    /// <summary>In seconds of the match.</summary>
    public double LastWord { get; set; } = double.NegativeInfinity;

    public CommandTimes Times { get; } = new(isAlone);

    /// <summary>What he has sent again after a break is known already.</summary>
    public int LastCall { get; set; }

    public int Words { get; set; }

    /// <summary>Bytes that the match keeps of what he has said.</summary>
    public long Kept { get; set; }

    /// <summary>His last word about everybody's deeds, read only at the end: read, it is a hundred times as large.</summary>
    public ByteString? PackedStatistics { get; set; }

    /// <summary>Null as well when they make no sense.</summary>
    public BattleStatistics? ReadStatistics()
    {
        try
        {
            return PackedStatistics is { } bytes ? BattleStatistics.Parser.ParseFrom(bytes) : null;
        }
        catch (InvalidProtocolBufferException)
        {
            return null;
        }
    }

    public BattleFinishMatchRequest? Report { get; set; }
    public BattleFinishMatchResponse? Verdict { get; set; }
}

/// <summary>The line to a person in a match: how much of it he has heard, and what is meant for him alone.</summary>
/// <param name="since">In seconds of the match.</param>
internal sealed class Connection(double since)
{
    // Far more than a bad line keeps back.
    const int MostNews = 500;

    readonly CancellationTokenSource cut = new();

    public double Since => since;

    /// <summary>Place in the match's packets.</summary>
    public int Next { get; set; }

    public Queue<Any> News { get; } = new();
    public SemaphoreSlim Changed { get; } = new(0);

    /// <summary>He has no more to say.</summary>
    public bool HasSaidAll { get; set; }

    /// <summary>Another one has taken its place.</summary>
    public bool IsReplaced { get; set; }

    /// <summary>He doesn't read what he is told, or has to begin anew.</summary>
    public CancellationToken Cut => cut.Token;

    public void Tell(Any news)
    {
        if (News.Count < MostNews)
            News.Enqueue(news);
        else
            Break();
        Changed.Release();
    }

    public void Break()
    {
        if (!cut.IsCancellationRequested)
            _ = cut.CancelAsync();
    }
}
