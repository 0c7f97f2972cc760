using Hollin.Screens;
using Orrery.Meta;
using R3;
using TrainingCamp = Orrery.Meta.TrainingCamp;

namespace Orrery.UI;

/// <summary>A slot of a camp: free, or with a card that trains or is ready.</summary>
public sealed class TrainingCardItemComponent : Part, IEachFrame
{
    const float cardWidth = 250;

    readonly Part viewEmpty,
        viewUnit,
        timerComponent;
    readonly CardComponent cardComponent;
    readonly CardCooldownModule cooldown = new();
    readonly Countdown timerTextComponent;
    readonly Button buttonCollect;
    TrainingCamp? trainingCamp;
    Action? onTimeFinished;
    IDisposable? stateSubscription;
    float untilSweep;

    public TrainingCardItemComponent()
    {
        (Width, Height) = (cardWidth, cardWidth * CardFace.Tallness + 94);
        Children =
        [
            viewEmpty = new Column
            {
                Align = Place.Top,
                Gap = 24,
                Width = Length.Fill,
                Children =
                [
                    new Part
                    {
                        Width = cardWidth,
                        Height = cardWidth * CardFace.Tallness,
                        Background = LookPaint.Stones,
                    },
                    new Label(Texts.TrainingFree, Theme.Heading with { Size = 27, Color = Theme.Dim }),
                ],
            },
            viewUnit = new Column
            {
                Align = Place.Top,
                Gap = 18,
                Width = Length.Fill,
                Children =
                [
                    cardComponent = new CardComponent(cardWidth)
                    {
                        view = CardComponent.View.Mana | CardComponent.View.Level | CardComponent.View.Counter,
                        states = CardMarks.None,
                        Modules = [cooldown, new CardTrainingLevelModule()],
                    },
                    new Part
                    {
                        Width = Length.Fill,
                        Height = 76,
                        Children =
                        [
                            timerComponent = new Row
                            {
                                Anchor = Place.Top,
                                Background = Theme.Pill,
                                Padding = new Edges(16, 10),
                                Gap = 8,
                                Children =
                                [
                                    new Icon("TimerSandEmpty", 24, Theme.Amber),
                                    timerTextComponent = new Countdown(Theme.Value with { Size = 22, Color = Theme.Amber }),
                                ],
                            },
                            buttonCollect = new Button(Texts.CastleClaim) { Style = ButtonStyle.Confirm, Width = Length.Fill },
                        ],
                    },
                ],
            },
        ];
        timerTextComponent.Ended = UpdateTimer;
    }

    public void SetInfo(
        TrainingCamp camp,
        Action<CardComponent, TrainingCamp> onClick,
        Action<long> onCollect,
        Action whenFinished,
        TrainingCampScreen.TrainingCampState state
    )
    {
        StopUpdates();
        (trainingCamp, onTimeFinished) = (camp, whenFinished);
        (viewEmpty.IsShown, viewUnit.IsShown) = (camp.trainingCourse == null, camp.trainingCourse != null);
        if (camp.trainingCourse is not { } course)
            return;
        stateSubscription = state.collectingCampId.Subscribe(RedrawCollectButton);
        cardComponent.SetData(course.Unit);
        cardComponent.Pressed = () => onClick(cardComponent, camp);
        buttonCollect.Pressed = () => onCollect(camp.Id);
        timerTextComponent.Run(course.FinishTime);
        if (timerTextComponent.IsRunning)
            UpdateTimer();
    }

    // The sweep turns so slowly that a step a second will do.
    public void OnFrame(float seconds)
    {
        if (!timerTextComponent.IsRunning || (untilSweep -= seconds) > 0)
            return;
        untilSweep = 1;
        ShowProgress();
    }

    protected override void OnHideBegin() => StopUpdates();

    void UpdateTimer()
    {
        bool isFinished = !timerTextComponent.IsRunning;
        (buttonCollect.IsShown, timerComponent.IsShown) = (isFinished, !isFinished);
        ShowProgress();
        if (!isFinished)
            return;
        onTimeFinished?.Invoke();
        cardComponent.SetData(trainingCamp!.trainingCourse!.Unit);
        cardComponent.SetHighlight(true);
    }

    void ShowProgress()
    {
        var course = trainingCamp!.trainingCourse!;
        cooldown.SetProgress(Metagame.castles.GetTrainProgress(course.StartTime, course.FinishTime));
    }

    void RedrawCollectButton(long id)
    {
        buttonCollect.IsBusy = id == trainingCamp?.Id;
        buttonCollect.IsInteractable = id == 0;
    }

    void StopUpdates()
    {
        timerTextComponent.Stop();
        stateSubscription?.Dispose();
        stateSubscription = null;
    }
}
