using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;
using TrainingCamp = Orrery.Meta.TrainingCamp;

namespace Orrery.UI;

/// <summary>The camps of one kind side by side, one for each lord.</summary>
public sealed class TrainingCardsListComponent : Part
{
    readonly ListPart<TrainingCampItemComponent> camps;

    public TrainingCardsListComponent()
    {
        (Width, Height) = (Length.Fill, Length.Fill);
        camps = new ListPart<TrainingCampItemComponent>(static () => new TrainingCampItemComponent())
        {
            Arrangement = Arrangement.Row,
            Gap = 58,
            Align = Place.Left,
            Anchor = Place.Top,
            Padding = new Edges(60, 0),
        };
        Add(new ScrollView(camps, ScrollAxes.Horizontal));
    }

    public void SetInfo(
        TrainingCampType campType,
        Action<CardComponent, TrainingCamp> onCardClick,
        Action<long> onCollectClick,
        Action onTimeFinished,
        TrainingCampScreen.TrainingCampState state
    )
    {
        var groups = Metagame.castles.GetTrainingCamps(campType).GroupBy(static camp => camp.lordId).Select(static group => group.ToArray()).ToArray();
        camps.SetItems(groups.Length, (item, i) => item.SetData(i, groups[i], campType, onCardClick, onCollectClick, onTimeFinished, state));
    }

    // Low windows have little room between header and cards.
    protected override void ArrangeContent(Rect room)
    {
        base.ArrangeContent(room);
        camps.Scale = math.min(1, room.height / TrainingCampItemComponent.height);
    }
}

/// <summary>The camps of one lord, each with room for one card.</summary>
public sealed class TrainingCampItemComponent : Part
{
    public const float height = 620;

    static readonly Look kelp = LookPaint.Mat(Color.Hex("8C9C66")),
        basalt = LookPaint.Mat(LookPaint.Basalt);

    readonly Label campNameText;
    readonly BonusTooltip bonusTooltip;
    readonly ListPart<TrainingCardItemComponent> places;

    public TrainingCampItemComponent()
    {
        Arrangement = Arrangement.Column;
        Gap = 40;
        Padding = new Edges(36, 24, 36, 26);
        // Fits the camp's name and bonus, even with a single slot.
        (MinWidth, Align) = (400, Place.Top);
        IsLayer = true;
        Children =
        [
            new Row
            {
                Width = Length.Fill,
                Height = 46,
                Gap = 12,
                Children =
                [
                    campNameText = new Label(style: Theme.Heading)
                    {
                        Width = Length.Fill,
                        MaxLines = 1,
                        SmallestScale = 0.6f,
                    },
                    bonusTooltip = new BonusTooltip(),
                ],
            },
            places = new ListPart<TrainingCardItemComponent>(static () => new TrainingCardItemComponent()) { Arrangement = Arrangement.Row, Gap = 22 },
        ];
    }

    public void SetData(
        int campIndex,
        IReadOnlyList<TrainingCamp> camps,
        TrainingCampType campType,
        Action<CardComponent, TrainingCamp> onClick,
        Action<long> onCollect,
        Action onTimeFinished,
        TrainingCampScreen.TrainingCampState state
    )
    {
        Background = campType == TrainingCampType.Elite ? basalt : kelp;
        places.SetItems(camps, (place, camp) => place.SetInfo(camp, onClick, onCollect, onTimeFinished, state));
        campNameText.Text = Texts.TrainingCamp.With(campIndex + 1);
        bonusTooltip.SetBuilding(Metagame.castles.GetTrainingCampBonusValueFormatted(camps[0].Id), camps[0].lordId);
    }
}
