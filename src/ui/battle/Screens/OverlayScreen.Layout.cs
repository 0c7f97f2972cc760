using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.UI;

partial class OverlayScreen
{
    public OverlayScreen()
    {
        (Level, LetsPointerThrough, TakesFocus) = (ScreenLevel.Overlay, true, false);
        var clockFrame = HUDScreen.Frame();
        Children =
        [
            overlaysController = new OverlaysControllerComponent(),
            buildingSign = new BuildingSignComponent(),
            new AudioComponent(),
            status = new Row
            {
                Anchor = Place.Top,
                Offset = new float2(0, 20),
                Background = Theme.Pill,
                Padding = new Edges(14, 7),
                Gap = 13,
                Modules = [new TutorialPartComponentModule(UIHighlightTag.GameTime, clockFrame)],
                Children =
                [
                    dayNightComponent = new DayNightComponent(),
                    gameTime = new Label("0:00", Theme.Value with { Size = 34 })
                    {
                        MinWidth = 86,
                        Align = Place.Center,
                        IsHiddenByDefault = true,
                    },
                    clockFrame,
                ],
            },
            line = new Label("", Theme.Value with { Size = 30, Color = Theme.Amber })
            {
                Anchor = Place.Top,
                Offset = new float2(0, 96),
                Background = Theme.Pill,
                Padding = new Edges(26, 10),
                IsHiddenByDefault = true,
            },
            startGameTimeout = new Label("", Theme.Display with { Size = 150, Outline = 14, OutlineColor = Theme.Ink, Color = Theme.Amber })
            {
                Anchor = new float2(0.5f, 0.4f),
                Pivot = Place.Center,
                IsHiddenByDefault = true,
                Transition = Theme.PopupTransition,
            },
            exitButtonComponent = new Button(icon: "ExitRun")
            {
                Anchor = Place.TopRight,
                Margin = new Edges(0, 20, 24, 0),
                IsSelectable = false,
                Pressed = AskToLeave,
            },
        ];
    }

    /// <summary>Does what the button does, where the map allows it. This screen gets no keys.</summary>
    internal void LeaveByKey()
    {
        if (exitButtonComponent.IsShown)
            AskToLeave();
    }

    void AskToLeave()
    {
        if (isWatched)
            OnExit();
        else if (BattleView.LessonNumber > 0)
            new PopupConfig
            {
                closable = true,
                title = Texts.BattleSkipLessons,
                text = Texts.BattleSkipLessonsText,
            }
                .Create()
                .WithButton(PopupButtonName.Cancel, nameStr: Texts.BattleSkipLessonsNo)
                .WithButton(PopupButtonName.Confirm, action: () => SkipLessons().Forget(), nameStr: Texts.BattleSkipLessonsYes)
                .Show();
        else
            AskToLeaveMatch();
    }

    void AskToLeaveMatch() =>
        new PopupConfig
        {
            closable = true,
            title = Texts.BattleLeave,
            text = Texts.BattleLeaveText,
        }
            .Create()
            .WithButton(PopupButtonName.Cancel)
            .WithButton(PopupButtonName.Confirm, PopupButtonStyle.Error, action: OnExit)
            .Show();
}
