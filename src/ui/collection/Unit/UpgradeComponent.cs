using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Loam.ECS;
using Orrery.App;
using Orrery.Meta;
using R3;
using Card = Orrery.Meta.Card;

namespace Orrery.UI;

/// <summary>A card's progress, and its upgrades: next level, training, next rarity.</summary>
public sealed partial class UpgradeComponent : Part, IEachFrameLate
{
    Action onClickUpgrade = static () => { };
    Card? card;
    UnitScreen.ViewType viewType;
    RankUpRarityConfigProto? targetRarityConfig;
    bool isRankupDirty;

    public void SetInfo(Card newCard, UnitScreen.ViewType newViewType, DataConfig configHeader, Action newOnClickUpgrade)
    {
        (card, viewType, onClickUpgrade) = (newCard, newViewType, newOnClickUpgrade);
        Redraw();
    }

    /// <summary>Shows a spinner on the button.</summary>
    public void SetBusy(bool isBusy)
    {
        upgradeLevelButton.IsBusy = isBusy;
        upgradeFace.Opacity = isBusy ? 0 : 1;
    }

    public void OnLateFrame(float seconds)
    {
        if (!isRankupDirty)
            return;
        isRankupDirty = false;
        if (card != null)
            ShowRankUp(card);
    }

    protected override void OnShowBegin()
    {
        OwnWhileShown(Metagame.tokenChangeRate.cmRate.Subscribe(_ => isRankupDirty = true));
        OwnWhileShown(Metagame.rankUp.vouchers.Subscribe(_ => isRankupDirty = true));
    }

    protected override void OnHideBegin() => isRankupDirty = false;

    void Redraw()
    {
        var shown = card!;
        level.Text = Texts.UnitLevel.With(shown.data.Level);
        bool isOwned = viewType is UnitScreen.ViewType.Default or UnitScreen.ViewType.UnlockedUnit,
            isAway = shown.data.IsTraining || shown.data.IsInExpedition;
        shardsProgressBlock.IsShown = progress.IsShown = viewType != UnitScreen.ViewType.Arcade;
        upgradeButtonsBlock.IsShown = isOwned;
        if (viewType == UnitScreen.ViewType.Arcade)
            return;
        trainingButton.IsShown = shown.data.IsTraining;
        upgradeLevelButton.IsShown = !isAway && shown.hasNextLevel;
        ShowShards(shown, isAway);
        if (shown.nextLevelConfig is { } next)
        {
            upgradePrice.Text = PriceFormatHelper.ToFormattedString(next.Gold, isShortFormat: false);
            bool canPay = shown.canPayNextLevel;
            var module = upgradeLevelButton.Module<DisableButtonModule>()!;
            module.SetDisableState(!canPay);
            module.SetOverrideDisableHint(shown.hasShardsWithShardsForNextLevel ? Texts.UnitUpgradeNoGold : null);
            var color = (canPay ? ButtonStyle.Main : ButtonStyle.Off).Text;
            (upgradeText.Color, upgradeIcon.Color, upgradePrice.Color) = (color, color, color);
        }
        ShowRankUp(shown);
    }

    void ShowShards(Card shown, bool isAway)
    {
        int owned = shown.GetShardsCount(),
            needed = shown.GetShardsCountForNextLevel();
        bool isAtTop = !shown.hasNextLevel;
        int vesk = shown.canPayNextLevel ? shown.GetVeskShardsForNextLevel : 0;
        progress.Value = Share(owned + vesk, needed);
        fragments.IsShown = shardIcon.IsShown = !isAtTop;
        fragments.Text = vesk > 0 ? Texts.UnitVeskPays.With(owned, vesk, needed) : StringFormatUtils.Progress(owned, needed);
        shardIcon.Color = Theme.Rarity[(int)shown.data.Rarity];
        maxLevel.IsShown = isAtTop && !isAway;
        maxLevel.Text = Texts.UnitMaxLevel.With(
            $"#{Theme.Lighter(Theme.Rarity[(int)shown.data.Rarity], 0.15f).ToRgba32() >> 8:X6}",
            shown.data.Rarity.ToString()
        );
    }

    // Full if nothing is needed.
    static float Share(int owned, int needed) => needed > 0 ? math.min(1f, owned / (float)needed) : 1;

    void ShowRankUp(Card shown)
    {
        var rankUp = Metagame.rankUp;
        bool hasNext = rankUp.TryGetNextRarityConfig(shown.data.Rarity, out targetRarityConfig) && ServerConfigs.IsRankupEnabled();
        rankUpButton.IsShown = hasNext;
        rankUpInfoButton.IsShown = hasNext && !ServerConfigs.IsOnReview();
        if (!hasNext)
            return;
        var module = rankUpButton.Module<DisableButtonModule>()!;
        bool canRankUp = rankUp.CanBeRankedUp(shown, dependsOnFunds: false);
        module.SetDisableState(!canRankUp);
        module.SetOverrideDisableHint(canRankUp || RankUp.HasSuitableStatusForRankUp(shown) ? null : Texts.UnitRankUpAway);
        ShowRankUpPrice(shown);
        var color = (canRankUp ? ButtonStyle.Plain : ButtonStyle.Off).Text;
        (rankUpText.Color, rankUpPrice.Color) = (color, color);
    }

    // The player's cards may allow another recipe, with its own price.
    void ShowRankUpPrice(Card shown)
    {
        var (rarity, dollars) = (targetRarityConfig!.ToRarity, targetRarityConfig.UsdPrice);
        if (Metagame.rankUp.GetRankUpSchemasForUnit(shown.data.UnitId).GetValueOrDefault(rarity)?.FirstOrDefault() is { } schema)
            (rarity, dollars) = (schema.targetRarity, schema.priceUSD);
        var full = TokenChangeRate.ApplyRate(dollars);
        double cheaper = 0;
        bool hasVoucher = full is { } tokens && Metagame.rankUp.ApplyVoucherDiscount(rarity, (double)tokens, out cheaper);
        discountContainer.IsShown = hasVoucher;
        oldRankUpPrice.Text = Format(full);
        rankUpPrice.Text = hasVoucher ? Format((decimal)cheaper) : Format(full);
        rankUpButton.Width = hasVoucher ? discountRankUpSize : defaultRankUpSize;
    }

    static string Format(decimal? tokens) =>
        tokens is { } known ? PriceFormatHelper.ToFormattedString(known, isShortFormat: false) : CurrencyUtils.UNKNOWN_PRICE;

    void OpenTraining()
    {
        long id = Metagame.castles.GetCampIdForUnit(card!.data);
        if (Metagame.castles.camps.Value?.Find(known => known.Id == id) is { } camp)
            TrainingScreen.Show(card, camp, camp.Type);
    }

    void OnClickUpgradeLevel()
    {
        if (card!.hasShardsForNextLevel)
            onClickUpgrade();
        else if (card.hasShardsWithShardsForNextLevel)
        {
            int level = card.data.Level;
            ScreenStack.current.Show<VeskShardsUseConfirmationScreen>(screen =>
                screen.OnParametersPass(card.GetVeskShardsForNextLevel, () => UpgradeFrom(level))
            );
        }
    }

    // After a lost answer, the card may change while the player is asked. The next level has another price than the one in the question.
    void UpgradeFrom(int level)
    {
        if (card!.data.Level == level)
            onClickUpgrade();
    }
}
