using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

// The content of each kind of offer.

/// <summary>How many cards, and their rarities.</summary>
public sealed class UnitDropContentComponent : Part
{
    const float widest = 146,
        room = 750;

    readonly Label unitsAmountText;
    readonly ListPart<CardFace> unitsCardsList;
    readonly DropProbabilityComponent dropProbabilityComponent;

    public UnitDropContentComponent()
    {
        Arrangement = Arrangement.Column;
        Gap = 26;
        Width = Length.Fill;
        IsHiddenByDefault = true;
        Children =
        [
            new Row
            {
                Gap = 22,
                Children =
                [
                    unitsAmountText = new Label(style: Theme.Display),
                    unitsCardsList = new ListPart<CardFace>(static () => new CardFace { Condition = CardCondition.Hidden }) { Arrangement = Arrangement.Row },
                ],
            },
            dropProbabilityComponent = new DropProbabilityComponent { Width = Length.Fill },
        ];
    }

    public Part SetInfo(Reward reward, int league)
    {
        var cards = reward.GetConfigsForLeague(league)?.cards ?? [];
        int total = cards.Sum(static card => card.quantity);
        unitsAmountText.Text = $"x{total}";
        // More cards are shown smaller.
        float width = math.min(widest, room / math.max(1, total));
        unitsCardsList.SetItems(total, (card, _) => (card.Width, card.Height) = (width, width * CardFace.Tallness));
        // Larger chests have better chances in the same league.
        if (cards is [{ rarities.Length: > 0 } first, ..])
            dropProbabilityComponent.SetInfo(first.rarities);
        else
            dropProbabilityComponent.SetInfo(league);
        return this;
    }
}

/// <summary>An amount, or a range.</summary>
public abstract class AmountDropContentComponent : Part
{
    protected AmountDropContentComponent(string icon, Color color)
    {
        (Arrangement, Gap, IsHiddenByDefault) = (Arrangement.Column, 18, true);
        Children = [new Row { Gap = 20, Children = [new Icon(icon, 72, color), amountText] }];
    }

    protected readonly Label amountText = new(style: Theme.Display with { Size = 84 });

    protected static void ShowQuantity(Label? text, int min, int max)
    {
        if (text == null)
            return;
        text.Text = RewardPreview.Range(min, max);
        text.IsShown = true;
    }
}

public sealed class GoldDropContentComponent() : AmountDropContentComponent("CircleMultiple", Theme.Amber)
{
    public Part SetInfo(Reward reward)
    {
        int min = 0,
            max = 0;
        reward.GetConfigsCurrentLeague()?.GetCurrenciesMinMax(out min, out max, CurrencyType.Gold);
        ShowQuantity(amountText, min, max);
        return this;
    }
}

public sealed class VeskShardsDropContentComponent() : AmountDropContentComponent("DiamondOutline", Theme.Rarity[4])
{
    public Part SetInfo(Reward reward)
    {
        int min = 0,
            max = 0;
        reward.GetConfigsCurrentLeague()?.GetVeskShardsMinMax(out min, out max);
        ShowQuantity(amountText, min, max);
        return this;
    }
}

/// <summary>So many tokens, or shards of one certain fighter.</summary>
public sealed class CertainDropContentComponent(string icon, Color color) : AmountDropContentComponent(icon, color)
{
    public Part SetInfo(Reward reward)
    {
        amountText.Text = RewardPreview.QuantityOf(reward, reward.GetConfigsCurrentLeague());
        return this;
    }
}

/// <summary>Shards for one or several fighters.</summary>
public sealed class ShardsDropContentComponent : AmountDropContentComponent
{
    readonly Label unitTypesAmountText = new(style: Theme.Heading);

    public ShardsDropContentComponent()
        : base("DiamondStone", Theme.Rarity[3]) =>
        Add(new Row { Gap = 14, Children = [new Icon("AccountGroup", 34, Theme.Dim), new Label(Texts.ShopFighters, Theme.Body), unitTypesAmountText] });

    public Part SetInfo(Reward reward)
    {
        int min = 0,
            max = 0,
            fewest = 0,
            most = 0;
        var content = reward.GetConfigsCurrentLeague();
        content?.GetShardsMinMax(out min, out max);
        content?.GetShardsUnitsMinMax(out fewest, out most);
        ShowQuantity(amountText, min, max);
        ShowQuantity(unitTypesAmountText, fewest, most);
        return this;
    }
}

/// <summary>A premium battle pass.</summary>
public sealed class BattlePassDropContentComponent : Part
{
    public BattlePassDropContentComponent()
    {
        Arrangement = Arrangement.Row;
        Gap = 20;
        Align = Place.Left;
        IsHiddenByDefault = true;
        Children = [new Icon("TicketConfirmation", 72, Theme.Amber), new Label(Texts.RewardPremium, Theme.Title)];
    }
}
