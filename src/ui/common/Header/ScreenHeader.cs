using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>
/// The upper edge of a screen: the way back, the title, and what the player has, which follows each change. Put it into the
/// screen's layout; the static operations find it there.
/// </summary>
public sealed partial class ScreenHeader : Part, IWayBack
{
    readonly HeaderConfig headerConfig;
    bool hideGold,
        hideTokens,
        hideEssence,
        hideInfo;

    /// <summary>Does nothing on a screen without a header, as all of these.</summary>
    /// <param name="showButtonAnimation">The button rocks, to say that it is the way on.</param>
    public static void ShowHideExitButton(Screen screen, bool show, bool showButtonAnimation)
    {
        if (screen.Find<ScreenHeader>() is not { } header)
            return;
        header.back.IsShown = show;
        if (show && showButtonAnimation)
            header.SetButtonAnimation();
    }

    public static void ShowHideInfoButton(Screen screen, bool show)
    {
        if (screen.Find<ScreenHeader>() is not { } header)
            return;
        header.hideInfo = !show;
        header.info.IsShown = show;
    }

    /// <summary>Holds for later shows of the screen too.</summary>
    public static void ShowHideCurrencies(Screen screen, bool show)
    {
        if (screen.Find<ScreenHeader>() is not { } header)
            return;
        header.hideGold = header.hideTokens = header.hideEssence = !show;
        (header.gold.IsShown, header.tokens.IsShown, header.essence.IsShown) = (show, show, show);
    }

    public static void SetInfoButtonCallback(Screen screen, Action callback)
    {
        if (screen.Find<ScreenHeader>() is { } header)
            header.info.Pressed = callback;
    }

    /// <summary>Where gold flies to; null for other currencies and where none is shown.</summary>
    public static Part? GetCurrencyIconComponent(Screen screen, CurrencyType type) =>
        type == CurrencyType.Gold && screen.Find<ScreenHeader>() is { headerConfig.showGold: true } header ? header.gold.Icon : null;

    public void ShowHideTitle(bool show, TextRef? text, params object?[] args)
    {
        title.Text = args.Length > 0 ? text?.With(args) : text;
        title.IsShown = show;
    }

    public void ShowHideSecondTitle(bool show, TextRef? text)
    {
        secondTitle.Text = text;
        secondTitle.IsShown = show;
    }

    /// <param name="name">Of an icon.</param>
    public void ShowHideIcon(bool show, string name)
    {
        icon.Name = name;
        icon.IsShown = show;
    }

    protected override void OnShowBegin()
    {
        var wallet = Metagame.inventory.wallet;
        OwnWhileShown(wallet.gold.Subscribe(_ => ShowPurse()));
        OwnWhileShown(wallet.essence.Subscribe(_ => ShowPurse()));
        OwnWhileShown(wallet.veskShard.Subscribe(_ => ShowPurse()));
        OwnWhileShown(Metagame.tokens.wallet.cmToken.Subscribe(_ => ShowPurse()));
        OwnWhileShown(Metagame.quests.trophyRoad.trophiesUpdate.Subscribe(_ => ShowTrophies()));
        var config = headerConfig;
        back.IsShown = config.showBackButton;
        trophies.IsShown = config.showTrophies;
        gold.IsShown = config.showGold && !hideGold;
        tokens.IsShown = config.showTokens && !hideTokens;
        veskShards.IsShown = config.showVeskShards && !hideTokens;
        essence.IsShown = config.showEssence && !hideEssence;
        info.IsShown = config.showInfo && !hideInfo;
        if (config.showTitle)
            ShowHideTitle(true, config.titleText);
    }

    // What lay above is on its way out now.
    protected override void OnFocusTook() => ReadPurse();

    // What comes out of a chest runs into the purse when the player sees the purse again.
    void ShowPurse()
    {
        if (
            ScreenStack
                .current.OpenScreens.SkipWhile(open => open != Screen)
                .Skip(1)
                .Any(static above => above is { CoversAll: true, State: < PartState.Hiding })
        )
            return;
        ReadPurse();
    }

    void ReadPurse()
    {
        var wallet = Metagame.inventory.wallet;
        gold.Value = wallet.gold.Value.Amount;
        essence.Value = wallet.essence.Value.Amount;
        veskShards.Value = wallet.veskShard.Value.Amount;
        tokens.Value = Metagame.tokens.wallet.cmToken.Value is { Amount: not null } held ? (double)(decimal)TokenHelper.GetAmount(held) : 0;
    }

    void ShowTrophies()
    {
        var road = Metagame.quests.trophyRoad;
        trophiesText.Text = Texts.RoadLeftToWin.With(road.trophiesCount, road.trophyPoolLimit);
    }

    public void GoBack()
    {
        if (back.IsShown && State < PartState.Hiding)
            Screen?.Hide();
    }

    internal static void OpenUnlessOnReview(string screen)
    {
        if (!ServerConfigs.IsOnReview())
            ScreenStack.current.Open(screen);
    }

    void SetButtonAnimation()
    {
        var wiggle = TweenConfig.instance.wiggle;
        back.Animate(
            new Tween
            {
                from = 0,
                to = 2 * wiggle.rotateAngle,
                seconds = 1.2f,
                ease = wiggle.rotateEase,
                loop = true,
                reflect = true,
                update = v =>
                {
                    back.Scale = 0.95f + 0.1f * math.min(1f, 1.5f - MathF.Abs(v % 3 - 1.5f));
                    back.Rotation = v - wiggle.rotateAngle;
                },
                complete = () => (back.Scale, back.Rotation) = (1, 0),
            }
        );
    }
}
