using System.Globalization;
using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Loam.ECS;
using Orrery.Gameplay;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>One player of the match: name, sign, trophies and the cards that fought.</summary>
sealed class PlayerComponent : Part
{
    const float cardWidth = 118,
        gap = 14,
        inside = cardWidth * 5 + gap * 4;

    readonly Emblem emblem;
    readonly AvatarImageComponent avatar = new(84);
    readonly Label username,
        rating,
        ratingChange;
    readonly Row ratingBlock;
    readonly Spinner ratingChangeLoading;
    readonly ListPart<CardComponent> cardsList;
    readonly ElixirEndMatchComponent elixir;
    readonly bool isLeft;
    Entity shown;
    long profileId;
    bool isOwn;

    public PlayerComponent(bool isLeft)
    {
        this.isLeft = isLeft;
        Arrangement = Arrangement.Column;
        Padding = new Edges(28, 22, 28, 28);
        Gap = 20;
        Background = Theme.Panel;
        Transition = new Transition(0.45f) { Shift = new float2(isLeft ? -320 : 320, 0) };
        Children =
        [
            new Row
            {
                Width = inside,
                Gap = 20,
                Children =
                [
                    avatar,
                    emblem = new Emblem(0, 84),
                    username = new Label("", Theme.Title)
                    {
                        IsRich = false,
                        MaxLines = 1,
                        MaxWidth = 300,
                        SmallestScale = 0.7f,
                    },
                    new Space(),
                    ratingBlock = new Row
                    {
                        Gap = 12,
                        IsHiddenByDefault = true,
                        Children =
                        [
                            new Icon("Trophy", 36, Theme.Amber),
                            rating = new Label("", Theme.Value with { Size = 34, Color = Theme.Amber }),
                            ratingChangeLoading = new Spinner(34),
                            ratingChange = new Label("", Theme.Value with { Size = 34 }) { IsHiddenByDefault = true },
                        ],
                    },
                ],
            },
            cardsList = new ListPart<CardComponent>(static () =>
                new CardComponent(cardWidth)
                {
                    view = CardComponent.View.Mana | CardComponent.View.Level,
                    IsInteractable = false,
                    TakesPointer = false,
                }
            )
            {
                Arrangement = Arrangement.Grid(5),
                Gap = gap,
                Width = inside,
            },
            elixir = new ElixirEndMatchComponent(),
        ];
    }

    public string Name => username.Shown;

    public void SetInfo(in Entity player, bool isOwn, bool hasRating)
    {
        (this.isOwn, profileId) = (isOwn, player.Read<PlayerProfileId>().profileId);
        ratingBlock.IsShown = isOwn && hasRating;
        if (player == shown)
            return;
        shown = player;
        int side = (int)player.Read<PlayerData>().player;
        // A battle without profiles has only sides.
        var sign = player.Read<PlayerAvatar>().avatar;
        (avatar.IsShown, emblem.IsShown, emblem.Side) = (sign != null, sign == null, side);
        avatar.SetAvatar(sign);
        avatar.Side = side;
        Background = Theme.Panel.With(Theme.Glow(Theme.Side[side], new float2(isLeft ? 60 : inside, 40), 420, Theme.PanelRadius));
        username.Text = NameOf(in player);
        rating.Text = StringFormatUtils.Number(player.Read<PlayerRating>().rating);
        ShowCards(in player);
    }

    /// <param name="isMatch">Somebody keeps count of trophies.</param>
    public void ShowRatingChange(BattleFinishMatchResponse response, bool isMatch)
    {
        ratingChangeLoading.Hide();
        ratingChange.IsShown = isOwn && isMatch;
        if (!ratingChange.IsShown)
            return;
        if (response.Results.Count == 0)
        {
            (ratingChange.Text, ratingChange.Color) = ("-", Color.white);
            return;
        }
        var own = response.Results.FirstOrDefault(result => result.Id == profileId);
        int delta = own?.RatingDelta ?? Mirror(response.Results.First(result => result.Id != profileId).RatingDelta);
        ratingChange.IsShown = own is not { RatingDelta: <= 0 };
        ratingChange.Text = delta.ToString("+#;-#;0", CultureInfo.InvariantCulture);
        ratingChange.Color =
            delta < 0 ? Theme.Warning
            : delta > 0 ? Theme.Mint
            : Color.white;
    }

    /// <summary>Those without a name of their own are not shown.</summary>
    public void ShowElixirChange(BattleFinishMatchResponse response)
    {
        if (
            response.Results.FirstOrDefault(result => result.Id == profileId) is { ElixirUsageResults: [var used, ..] }
            && ElixirsConfig.instance.TryGetElixirConfig(used.ElixirId, out var config)
        )
            elixir.SetData(in config, used.ElixirUseDelta);
    }

    // What the other one lost comes twice; half of what he won goes.
    static int Mirror(int delta) => delta <= 0 ? -delta * 2 : -(delta / 2);

    // A bot has a name of its own only in the match.
    public static string NameOf(in Entity player)
    {
        string name = BattleView.NameOf(in player);
        return name.Length > 0 ? name : Worlds.currentWorld.GetState<OrreryState>().matchingParameters?.Match?.BotName ?? "";
    }

    void ShowCards(in Entity player)
    {
        var deck = player.Read<PlayerUnitsDeck>().deck;
        var owner = player;
        cardsList.SetItems(
            deck.Length,
            (card, i) =>
            {
                card.SetData(deck[i], owner);
                // Battles are fought without the server's tables, too.
                (card.Face.Rarity, card.Face.Tier) = ((int)BattleView.RarityOf(in owner, deck[i].slotId, deck[i].type.id), "");
            }
        );
    }
}
