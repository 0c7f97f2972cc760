namespace Orrery.Gameplay;

/// <summary>
/// How long a match has been running by its server's clock. Every answer of the server tells its time, but late; the quickest
/// of the last answers is believed, so that a bad connection does not shake the battle.
/// </summary>
sealed class MatchClock
{
    const int remembered = 16;

    // Seconds. Both clocks move in steps, those of a busy machine in long ones.
    const double doubt = 0.5,
        shortestFrame = 0.001,
        longestLoading = 2;

    readonly Queue<(double trip, double ahead)> answers = new();

    public bool hasAnswer => answers.Count > 0;

    /// <summary>Seconds since the match began.</summary>
    /// <param name="now">By this machine's clock, of which only the progress counts.</param>
    public double GetTime(double now) => now + answers.MinBy(static answer => answer.trip).ahead;

    public void Add(double matchTime, double sentAt, double now)
    {
        double trip = now - sentAt,
            ahead = matchTime + trip * 0.5 - now;
        // Within one frame, such as that in which the battle is loaded: this machine's time has stood still, so any other answer knows better.
        if (trip < shortestFrame)
            trip = longestLoading;
        // The true time lies within half a trip of each answer. Where two exclude each other, this machine has slept, and its clock too.
        if (answers.Any(former => Math.Abs(former.ahead - ahead) > (former.trip + trip) * 0.5 + doubt))
            answers.Clear();
        if (answers.Count == remembered)
            answers.Dequeue();
        answers.Enqueue((trip, ahead));
    }
}
