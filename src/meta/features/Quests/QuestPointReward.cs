namespace Orrery.Meta;

/// <summary>A reward of a board and the score that opens it.</summary>
/// <param name="score">A score, a rating or a day, as the board counts.</param>
/// <param name="reward">None when the configuration lacks it.</param>
public readonly record struct QuestPointReward(int questPointId, int score, Reward? reward)
{
    /// <summary>Stands for no reward.</summary>
    public static readonly QuestPointReward empty = new(1, 0, null);

    public QuestPointReward(int questPointId, int score, int rewardId)
        : this(questPointId, score, Metagame.rewards.GetReward(rewardId)) { }

    public bool isEmpty => questPointId < 0 || score < 1;
}
