namespace Orrery.Meta;

/// <summary>
/// What the server tells about boards while it is asked. It tells every change, so this is never older than the answer,
/// which may have waited behind it.
/// </summary>
sealed class BoardNews : IDisposable
{
    readonly ServerEvents events = Server.events;
    readonly List<QuestState> told = [];

    public BoardNews() => events.questsUpdatedEvent += Note;

    public void Dispose() => events.questsUpdatedEvent -= Note;

    /// <returns>The answer's board as it is by now.</returns>
    public QuestState Newest(QuestState answer) =>
        told.FindLast(state => (state.Type, state.Season, state.Tour) == (answer.Type, answer.Season, answer.Tour)) ?? answer;

    void Note(QuestsUpdated news) => told.AddRange(news.Quests);
}
