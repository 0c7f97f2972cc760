namespace Orrery.Gameplay;

/// <summary>
/// How long a match has been running by its server's clock. Every answer of the server tells its time, but late; the quickest
/// of the last answers is believed, so that a bad connection does not shake the battle.
/// </summary>
sealed class MatchClock
{
    const int remembered = 16;

    readonly Queue<(double trip, double ahead)> answers = new();

    public bool hasAnswer => answers.Count > 0;

    /// <summary>Seconds since the match began.</summary>
    /// <param name="now">By this machine's clock, of which only the progress counts.</param>
    public double GetTime(double now) => now + answers.MinBy(static answer => answer.trip).ahead;

    public void Add(double matchTime, double sentAt, double now)
    {
        if (answers.Count == remembered)
            answers.Dequeue();
        double trip = now - sentAt;
        answers.Enqueue((trip, matchTime + trip * 0.5 - now));
    }
}
