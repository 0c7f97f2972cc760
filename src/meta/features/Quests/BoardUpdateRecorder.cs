namespace Orrery.Meta;

/// <summary>
/// Records board updates that the server pushes during a request. Every change is pushed, so they are never older than the answer, which may have
/// been delayed.
/// </summary>
sealed class BoardUpdateRecorder : IDisposable
{
    readonly ServerEvents events = Server.events;
    readonly List<QuestState> updates = [];

    public BoardUpdateRecorder() => events.questsUpdatedEvent += Record;

    public void Dispose() => events.questsUpdatedEvent -= Record;

    /// <returns>The answer's board with later changes.</returns>
    public QuestState WithUpdates(QuestState answer) =>
        updates.FindLast(state => (state.Type, state.Season, state.Tour) == (answer.Type, answer.Season, answer.Tour)) ?? answer;

    void Record(QuestsUpdated message) => updates.AddRange(message.Quests);
}
