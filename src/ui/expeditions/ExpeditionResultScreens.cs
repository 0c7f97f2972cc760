using Cindermoor.Interop;
using Hollin;
using Hollin.Look;
using Hollin.Screens;
using Orrery.Meta;
using Alive = Cindermoor.Interop.UnitInExpedition.Types.UnitInExpeditionStatus;

namespace Orrery.UI;

/// <summary>The team is back on its sandbank. Hats lie for those who are not.</summary>
public abstract class ExpeditionResultScreen : Screen
{
    static readonly string[] hats = ["things/hat-fiddler", "things/hat-needler"];

    readonly ScreenHeader header = new();
    readonly Part stage = new() { Width = Length.Fill, Height = Length.Fill };

    private protected ExpeditionResultScreen(Hour hour, Look light, TextRef title, params Part[] others)
    {
        CoversAll = true;
        Children =
        [
            new PlaceView { Shot = new PlaceShot("sea", hour, float2.zero, 22, Blur: 2) },
            new Part { Width = Length.Fill, Height = Length.Fill, IsLayer = true, Background = light },
            stage,
            new Label(title, Theme.Display with { Size = 92, Outline = 8, OutlineColor = Theme.Ink.WithAlpha(0.6f) }) { Anchor = Place.Top, Offset = new float2(0, 150) },
            .. others,
            new Column { Width = Length.Fill, Margin = Theme.Margin, Children = [header] },
        ];
    }

    private protected void SetTeam(IEnumerable<UnitStatusData> team, Expedition expedition, string place, float width, float top)
    {
        string[] models = [.. team.Select(static (unit, i) => unit.status == Alive.Dead ? hats[i % hats.Length] : CardPictures.ModelOf(unit.unitId, Metagame.inventory.GetCard(unit.cardId)?.GetSkinId() ?? 0)).OfType<string>()];
        stage.Add(new GroupView($"look/groups/{place}", width, Theme.Side[1], models) { Anchor = Place.Top, Offset = new float2(0, top) });
        name = Metagame.expeditions.GetExpeditionName(expedition.IdConfig);
    }

    TextRef? name;

    protected override void OnShowBegin()
    {
        header.ShowHideTitle(true, name);
        header.ShowHideSecondTitle(true, Texts.ExpeditionsExpedition);
    }

    protected override void OnShowEnd() => ScreenStack.current.Hide<ExpeditionProcessScreen>(immediately: true);
}

/// <summary>They bring something. It is the player's already; the button only shows it.</summary>
public sealed class ExpeditionSuccessScreen : ExpeditionResultScreen
{
    readonly ExpeditionRewardsComponent rewardsComponent;

    public ExpeditionSuccessScreen() : this(new ExpeditionRewardsComponent { Anchor = Place.Bottom, Offset = new float2(0, -36) }) { }

    ExpeditionSuccessScreen(ExpeditionRewardsComponent rewards) : base(Hour.Dusk, ResultPainting.Success, Texts.ExpeditionsSuccess, rewards) => rewardsComponent = rewards;

    public static void Show(IReadOnlyList<UnitStatusData> unitStatuses, Expedition expedition, IReadOnlyList<RewardProto> rewards) => ScreenStack.current.Show<ExpeditionSuccessScreen>(screen =>
    {
        screen.SetTeam(unitStatuses, expedition, "returned", 1060, 205);
        screen.rewardsComponent.SetInfo(rewards, () => screen.Hide(immediately: true));
    });
}

/// <summary>They come home with nothing, and the sea takes the place back.</summary>
public sealed class ExpeditionFailureScreen : ExpeditionResultScreen
{
    const float rise = 260, seconds = 4;

    readonly Part wave;

    public ExpeditionFailureScreen() : this(new Part { Width = Length.Fill, Height = Length.Fill, IsLayer = true, Background = ResultPainting.Wave }) { }

    ExpeditionFailureScreen(Part wave)
        : base(Hour.Night, ResultPainting.Failure, Texts.ExpeditionsFailure, wave, new Label(Texts.ExpeditionsFailureText, Theme.Heading with { Size = 34 }) { Anchor = Place.Bottom, Offset = new float2(0, -64) }) => this.wave = wave;

    public static void Show(IReadOnlyList<UnitStatusData> unitStatuses, Expedition expedition) =>
        ScreenStack.current.Show<ExpeditionFailureScreen>(screen => screen.SetTeam(unitStatuses, expedition, "lost", 1300, 250));

    protected override void OnShowBegin()
    {
        base.OnShowBegin();
        wave.Animate(new Tween { from = rise, to = 0, seconds = seconds, ease = Ease.OutSine, update = way => wave.Shift = new float2(0, way) });
    }
}

/// <summary>What an expedition has brought.</summary>
public sealed class ExpeditionRewardsComponent : Part
{
    readonly ListPart<RewardContainerComponent> rewardsList;
    readonly Button collectRewardsButton;

    public ExpeditionRewardsComponent()
    {
        (Arrangement, Gap, Align) = (Arrangement.Row, 30, Place.Left);
        Children =
        [
            rewardsList = new ListPart<RewardContainerComponent>(static () => new RewardContainerComponent(0.74f)) { Arrangement = Arrangement.Row, Gap = 14 },
            collectRewardsButton = new Button(Texts.ExpeditionsCollect) { Style = ButtonStyle.Confirm, Width = 330, Height = 116, TextStyle = Theme.Title },
        ];
    }

    public void SetInfo(IReadOnlyList<RewardProto> rewards, Action done)
    {
        rewardsList.SetItems(rewards, static (item, reward) => item.SetData(reward, isDefaultReward: false));
        collectRewardsButton.Pressed = () =>
        {
            if (rewards.Count > 0)
                RewardScreen.Show(rewards, completed: done);
            else
                done();
        };
    }
}
