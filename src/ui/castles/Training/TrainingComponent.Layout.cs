using Hollin.Screens;

namespace Orrery.UI;

partial class TrainingComponent
{
    const float cardWidth = 300;

    readonly CardComponent card;
    readonly CardCooldownModule cooldown = new();
    readonly Label targetLevel,
        noFreeTrainingSlots;
    readonly PropertiesComponent properties;
    readonly Part timerObject;
    readonly Countdown timer;
    readonly BonusTooltip bonusTooltip;
    readonly Button trainingButton,
        cancelButton,
        finishButton;

    public TrainingComponent()
    {
        (Arrangement, Width, Gap) = (Arrangement.Column, Length.Fill, 34);
        Children =
        [
            new Row
            {
                Width = Length.Fill,
                Gap = 50,
                Align = Place.TopLeft,
                Children =
                [
                    new Column
                    {
                        Gap = 20,
                        Align = Place.Top,
                        Children =
                        [
                            card = new CardComponent(cardWidth)
                            {
                                TakesPointer = false,
                                IsSelectable = false,
                                states = CardMarks.None,
                                view = CardComponent.View.Mana | CardComponent.View.Level | CardComponent.View.Counter,
                                Modules = [cooldown, new CardTrainingLevelModule()],
                            },
                            timerObject = new Row
                            {
                                Gap = 12,
                                Children =
                                [
                                    new Icon("TimerSandEmpty", 28, Theme.Amber),
                                    timer = new Countdown(Theme.Value with { Color = Theme.Amber }),
                                    bonusTooltip = new BonusTooltip(),
                                ],
                            },
                        ],
                    },
                    new Column
                    {
                        Width = Length.Fill,
                        Gap = 20,
                        Children =
                        [
                            new Row
                            {
                                Gap = 16,
                                Children = [new Icon("ArrowUpBold", 48, Theme.Mint), targetLevel = new Label(style: Theme.Display with { Color = Theme.Mint })],
                            },
                            properties = new PropertiesComponent(),
                        ],
                    },
                ],
            },
            new Part
            {
                Width = Length.Fill,
                Height = 104,
                Children =
                [
                    noFreeTrainingSlots = new Label(Texts.TrainingNoPlace, Theme.Heading)
                    {
                        Anchor = Place.Center,
                        Align = Place.Center,
                        IsBalanced = true,
                    },
                    trainingButton = new Button(Texts.TrainingTrain)
                    {
                        Style = ButtonStyle.Main,
                        Anchor = Place.Center,
                        Width = 420,
                        Height = 104,
                        TextStyle = Theme.Title,
                        Pressed = StartTrainClick,
                    },
                    cancelButton = new Button(Texts.TrainingCallBack)
                    {
                        Anchor = Place.Center,
                        Width = 420,
                        Height = 104,
                        Pressed = CancelTrain,
                    },
                    finishButton = new Button(Texts.CastleClaim)
                    {
                        Style = ButtonStyle.Confirm,
                        Anchor = Place.Center,
                        Width = 420,
                        Height = 104,
                        TextStyle = Theme.Title,
                        Pressed = FinishTrain,
                    },
                ],
            },
        ];
        timer.Ended = UpdateTrainingState;
    }
}
