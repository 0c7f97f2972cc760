using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Gameplay;
using Card = Orrery.Meta.Card;
using TrainingCamp = Orrery.Meta.TrainingCamp;

namespace Orrery.UI;

/// <summary>One card and what a course makes of it. It can be sent there, called back, or collected.</summary>
public sealed class TrainingScreen : PopupWindow
{
    readonly TrainingComponent trainingComponent;
    Card card = null!;
    TrainingCamp? camp;
    TrainingCampType campType;

    public TrainingScreen()
        : base(1240) => content.Add(trainingComponent = new TrainingComponent());

    /// <param name="camp">Where the card is, or where it would go; none when no place is free.</param>
    public static void Show(Card card, TrainingCamp? camp, TrainingCampType campType) =>
        ScreenStack.current.Show<TrainingScreen>(screen => screen.OnParametersPass(card, camp, campType));

    public void OnParametersPass(Card newCard, TrainingCamp? newCamp, TrainingCampType newType) => (card, camp, campType) = (newCard, newCamp, newType);

    protected override void OnShowBegin()
    {
        background.SetTitle(CardPictures.units.GetDataConfigHeader(card.data.UnitId)?.Read<UnitCaption>().caption, "");
        trainingComponent.SetInfo(card, camp, campType);
    }
}
