using Cindermoor.Interop;
using Hollin;
using Hollin.Look;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The team returns without rewards. The sea floods the place.</summary>
public sealed class ExpeditionFailureScreen : ExpeditionResultScreen
{
    const float rise = 260,
        seconds = 4;

    readonly Part wave,
        consolation;

    public ExpeditionFailureScreen()
        : this(
            new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                IsLayer = true,
                Background = ResultPainting.Wave,
            },
            new Label(Texts.ExpeditionsFailureText, Theme.Heading with { Size = 34 }) { Anchor = Place.Bottom, Offset = new float2(0, -64) }
        ) { }

    ExpeditionFailureScreen(Part wave, Part consolation)
        : base(Hour.Night, ResultPainting.Failure, Texts.ExpeditionsFailure, wave, consolation) => (this.wave, this.consolation) = (wave, consolation);

    public static void Show(IReadOnlyList<UnitStatusData> unitStatuses, Expedition expedition) =>
        ScreenStack.current.Show<ExpeditionFailureScreen>(screen =>
            screen.consolation.IsShown = screen.SetTeam(unitStatuses, expedition, "lost", 1300, 250, Texts.ExpeditionsNobodyEmpty)
        );

    protected override void OnShowBegin()
    {
        base.OnShowBegin();
        wave.Animate(
            new Tween
            {
                from = rise,
                to = 0,
                seconds = seconds,
                ease = Ease.OutSine,
                update = way => wave.Shift = new float2(0, way),
            }
        );
    }
}
