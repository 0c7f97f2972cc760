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
    TextRef? name;

    private protected ExpeditionResultScreen(Hour hour, Look light, TextRef title, params Part[] others)
    {
        CoversAll = true;
        Children =
        [
            new PlaceView { Shot = new PlaceShot("sea", hour, float2.zero, 22, Blur: 2) },
            new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                IsLayer = true,
                Background = light,
            },
            stage,
            new Label(title, Theme.Display with { Size = 92, Outline = 8, OutlineColor = Theme.Ink.WithAlpha(0.6f) })
            {
                Anchor = Place.Top,
                Offset = new float2(0, 150),
            },
            .. others,
            new Column
            {
                Width = Length.Fill,
                Margin = Theme.Margin,
                Children = [header],
            },
        ];
    }

    private protected void SetTeam(IEnumerable<UnitStatusData> team, Expedition expedition, string place, float width, float top)
    {
        string[] models =
        [
            .. team.Select(
                    static (unit, i) =>
                        unit.status == Alive.Dead
                            ? hats[i % hats.Length]
                            : CardPictures.ModelOf(unit.unitId, Metagame.inventory.GetCard(unit.cardId)?.GetSkinId() ?? 0)
                )
                .OfType<string>(),
        ];
        stage.Add(new GroupView($"look/groups/{place}", width, Theme.Side[1], models) { Anchor = Place.Top, Offset = new float2(0, top) });
        name = Metagame.expeditions.GetExpeditionName(expedition.IdConfig);
    }

    protected override void OnShowBegin()
    {
        header.ShowHideTitle(true, name);
        header.ShowHideSecondTitle(true, Texts.ExpeditionsExpedition);
    }

    protected override void OnShowEnd() => ScreenStack.current.Hide<ExpeditionProcessScreen>(immediately: true);
}
