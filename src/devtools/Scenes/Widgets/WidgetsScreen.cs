using Cindermoor.Interop;
using Hollin;
using Hollin.Look;
using Hollin.Modelling;
using Hollin.Screens;
using Orrery.UI;

namespace Orrery.Console;

/// <summary>Shows smaller widgets that several screens share: animated units, flying coins, a grid with a centred last line.</summary>
public sealed class WidgetsScreen : Screen
{
    static readonly string[] fighters = ["fiddler", "bulwark", "piper"];

    readonly TessformViewComponent single,
        team;
    readonly ScreenHeader header;
    readonly Button earn;
    readonly AccountProfileComponent account;
    readonly AvatarImageComponent[] avatars;

    public WidgetsScreen()
    {
        CoversAll = true;
        Children =
        [
            new BackdropView(),
            new Column
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Margin = Theme.Margin,
                Gap = 30,
                Children =
                [
                    header = new ScreenHeader(new HeaderConfig { showTitle = true, titleText = new TextRef("Widgets") }),
                    new Row
                    {
                        Width = Length.Fill,
                        Gap = 30,
                        Children =
                        [
                            new Part
                            {
                                Background = Theme.Tile,
                                Width = 560,
                                Height = 600,
                                Children = [single = new TessformViewComponent()],
                            },
                            new Part
                            {
                                Background = Theme.Tile,
                                Width = Length.Fill,
                                Height = 600,
                                Children = [team = new TessformViewComponent()],
                            },
                        ],
                    },
                    new Row
                    {
                        Gap = 30,
                        Children =
                        [
                            earn = new Button("Earn 250 gold", "CircleMultiple") { Style = ButtonStyle.Main, Pressed = Earn },
                            account = new AccountProfileComponent(),
                            .. avatars = [.. Enumerable.Range(0, 8).Select(static _ => new AvatarImageComponent())],
                            new Part
                            {
                                Arrangement = new AutoCenteringGridLayoutGroup { cellSize = new float2(110, 80), constraintCount = 3 },
                                Gap = 12,
                                Align = Place.Center,
                                Children = [.. Enumerable.Range(1, 7).Select(static i => new Button($"{i}"))],
                            },
                        ],
                    },
                ],
            },
        ];
    }

    public static void Fill(Scene scene)
    {
        SampleHoldings.Fill();
        ScreenStack.current.Show<WidgetsScreen>(immediately: true);
    }

    protected override void OnShowBegin()
    {
        ModelAsset Load(string name) => Engine.current.assets.Load<ModelAsset>($"fighters/{name}", this);
        account.SetData(
            new UserProfile.Types.Base
            {
                Name = "Marisol.of-the-Reef",
                Rating = 1284,
                Avatar = new UserAvatar { BasicAvatarIndex = 0 },
            },
            LoginType.Guest
        );
        for (int i = 0; i < avatars.Length; i++)
            avatars[i].SetAvatar(new UserAvatar { BasicAvatarIndex = i }, i % 3);
        single.SetInfo(Load("nautilus"), Theme.Rarity[5]);
        team.SetInfo(
            [.. fighters.Select((name, i) => new OffscreenUnit(Load(name)) { isDead = i == 2, yRotationAngle = 40 })],
            Theme.Rarity[3],
            isMoving: true
        );
    }

    protected override void OnShowEnd() => Earn();

    void Earn()
    {
        ParticlesScreen.Show(
            RewardsConsoleModule.CreateFakeGoldReward(250).CurrencyReward,
            earn,
            ScreenHeader.GetCurrencyIconComponent(this, Cindermoor.Interop.CurrencyType.Gold)
        );
        Orrery.Meta.Metagame.inventory.wallet.IncreaseLocal(Cindermoor.Interop.CurrencyType.Gold, 250);
    }
}
