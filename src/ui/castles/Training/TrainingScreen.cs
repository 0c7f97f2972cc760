using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Gameplay;
using Orrery.Meta;
using Card = Orrery.Meta.Card;
using TrainingCamp = Orrery.Meta.TrainingCamp;

namespace Orrery.UI;

/// <summary>Sends a card to training, calls it back, or collects it. Shows what it gains.</summary>
public sealed class TrainingScreen : PopupWindow
{
    readonly TrainingComponent trainingComponent;
    Card card = null!;
    TrainingCamp? camp;
    TrainingCampType campType;

    /// <summary>The card as it was when the window opened.</summary>
    Cindermoor.Interop.Card shown = null!;

    /// <summary>The card, or its free camp, has changed since.</summary>
    public bool isOutdated =>
        Metagame.inventory.GetCard(shown.Id)?.data.Equals(shown) != true || (!shown.IsTraining && Metagame.castles.GetFreeCamp(campType)?.Id != camp?.Id);

    public TrainingScreen()
        : base(1240) => content.Add(trainingComponent = new TrainingComponent());

    /// <param name="camp">Where the card trains or would train; null if no camp is free.</param>
    public static void Show(Card card, TrainingCamp? camp, TrainingCampType campType) =>
        ScreenStack.current.Show<TrainingScreen>(screen => screen.OnParametersPass(card, camp, campType));

    public void OnParametersPass(Card newCard, TrainingCamp? newCamp, TrainingCampType newType) =>
        (card, camp, campType, shown) = (newCard, newCamp, newType, newCard.data.Clone());

    protected override void OnShowBegin()
    {
        background.SetTitle(CardPictures.units.GetDataConfigHeader(card.data.UnitId)?.Read<UnitCaption>().caption, "");
        trainingComponent.SetInfo(card, camp, campType);
    }
}
