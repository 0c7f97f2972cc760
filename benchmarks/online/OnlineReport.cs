namespace Orrery.Benchmarks.Online;

/// <summary>What one of the two machines says about a match.</summary>
sealed record OnlineReport
{
    public string name { get; init; } = "";
    public long match { get; set; }

    /// <summary>By the server's word; 0 for a draw, -1 without one.</summary>
    public long winner { get; set; } = -1;
    public long player { get; set; }

    /// <summary>Why the match counts for nobody.</summary>
    public string voidReason { get; set; } = "";

    /// <summary>What the server has counted for the player, before the match and after it.</summary>
    public Earnings before { get; set; } = new(0, 0);
    public Earnings after { get; set; } = new(0, 0);

    /// <summary>What the player has read about his line and the match's end, and since when; empty while there was nothing.</summary>
    public List<Words> words { get; init; } = [];

    /// <summary>When other programs have kept this one from running. Nobody can read then what should have come.</summary>
    public List<Hold> holds { get; init; } = [];

    /// <summary>The most seconds in which nothing has moved, and nothing said why.</summary>
    public double longestStill { get; set; }

    /// <summary>The battle's hashes by tick, of states that no command can change any more.</summary>
    public SortedDictionary<long, int> hashes { get; init; } = [];
    public int mismatches { get; set; }
    public int commands { get; set; }

    /// <summary>What he has told others to do, and how much of it counts in his own battle; then the same of the other one.</summary>
    public int sent { get; set; }
    public int kept { get; set; }
    public int keptOfOther { get; set; }
    public int rollbacks { get; set; }

    /// <summary>Commands of the other one.</summary>
    public int received { get; set; }

    /// <summary>Ticks that the other one's commands were late, in the middle of all of them.</summary>
    public double medianDelay { get; set; }
    public int refusedPackets { get; set; }
    public int frames { get; set; }

    /// <summary>With more than 33 ms of work. What other programs take from the processor doesn't count.</summary>
    public int longFrames { get; set; }
    public double longestFrame { get; set; }

    public bool isDirect { get; set; }

    /// <summary>Milliseconds.</summary>
    public double ping { get; set; }

    /// <summary>When the player has read that the other one is waited for.</summary>
    public DateTime? noticed { get; set; }

    /// <summary>When the battle was over on his machine.</summary>
    public DateTime? ended { get; set; }

    /// <summary>When he has read how it has ended.</summary>
    public DateTime? decided { get; set; }

    /// <summary>From the other one's end to the own victory.</summary>
    public double secondsToWin { get; set; }
    public List<string> faults { get; init; } = [];
}

sealed record Earnings(int games, int trophies);

sealed record Words(DateTime since, string text);

sealed record Hold(DateTime end, double seconds);
