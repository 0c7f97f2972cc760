using Cindermoor.Interop;

namespace Backend.Rules;

/// <summary>Something a player did that tasks may count.</summary>
/// <param name="Condition">Narrows it down for tasks that have a condition: the name of a screen, or the type of the fighter who did it.</param>
/// <param name="Target">The type of whom it was done to.</param>
/// <param name="BoardsBefore">As they stood when the match ended in which it was done: some tasks take only so much from one match.</param>
internal sealed record Deed(
    BattlePassQuestType? BattlePass = null,
    MarathonTaskCondition? Marathon = null,
    NoviceTaskType? Novice = null,
    BountyBoardTaskType? Bounty = null,
    int Amount = 1,
    string Condition = "",
    string Target = "",
    IReadOnlyCollection<QuestState>? BoardsBefore = null
)
{
    public static readonly Deed LoggedIn = new(Marathon: MarathonTaskCondition.Login);
    public static readonly Deed UpgradedCard = new(
        Marathon: MarathonTaskCondition.UpgradeCard,
        Novice: NoviceTaskType.CardLevelUpAny,
        Bounty: BountyBoardTaskType.LevelUp
    );
    public static readonly Deed ChangedName = new(Novice: NoviceTaskType.ChangeNickname);
    public static readonly Deed ChangedDeck = new(Novice: NoviceTaskType.UnitInDeck);
    public static readonly Deed ClaimedBattlePass = new(Novice: NoviceTaskType.GetBpReward);
    public static readonly Deed ClaimedTrophyRoad = new(Novice: NoviceTaskType.GetTrReward);

    public static readonly Deed SpentEssence = new(Bounty: BountyBoardTaskType.ShopEssence);
    public static readonly Deed EarnedPassPoints = new(Bounty: BountyBoardTaskType.BattlePassExp);

    public static readonly Deed ClaimedFires = new(Bounty: BountyBoardTaskType.LightUpSignalFire);
    public static readonly Deed SentOnExpedition = new(Bounty: BountyBoardTaskType.SendUnitToExpedition);

    public static readonly Deed DrankElixir = new(Bounty: BountyBoardTaskType.UseElixir);

    public static Deed RankedUp(Rarity rarity) =>
        new(Novice: NoviceTaskType.RankUpAny, Bounty: BountyBoardTaskType.RankUpToRarity, Condition: rarity.ToString());

    public static Deed OpenedScreen(string name) => new(Novice: NoviceTaskType.GoToScreen, Condition: name);
}
