using Cindermoor.Interop;
using Hollin.Screens;

namespace Orrery.UI;

partial class ScreenHeader
{
    readonly Button back,
        info,
        trophies;
    readonly Label title,
        secondTitle,
        trophiesText;
    readonly Icon icon;
    readonly PurseComponent gold,
        essence,
        veskShards,
        tokens;

    /// <param name="middle">Placed after the title.</param>
    public ScreenHeader(HeaderConfig? config = null, Part? middle = null)
    {
        headerConfig = config ?? new HeaderConfig();
        Arrangement = Arrangement.Row;
        Width = Length.Fill;
        Gap = Theme.Gap;
        Align = Place.Left;
        Children =
        [
            back = new BackButton { Pressed = GoBack, Modules = [new AudioButtonComponentModule(InterfaceSounds.back)] },
            icon = new Icon("", 56) { Margin = new Edges(14, 0, 0, 0), IsHiddenByDefault = true },
            title = new Label(style: Theme.ScreenTitle)
            {
                Margin = new Edges(14, 0),
                MaxLines = 1,
                IsHiddenByDefault = true,
            },
            secondTitle = new Label(style: Theme.Body with { Color = Theme.Dim }) { MaxLines = 1, IsHiddenByDefault = true },
            info = new Button(icon: "Information") { IsHiddenByDefault = true },
            new Space(),
            trophies = new Button
            {
                Style = null,
                Background = Theme.Pill,
                Radius = float.MaxValue,
                MinHeight = 0,
                Padding = new Edges(18, 10, 22, 10),
                Pressed = static () => OpenUnlessOnReview("TrophyPoolInfoScreen"),
                Children = [new Row { Gap = 10, Children = [new Icon("Trophy", 32, Theme.Amber), trophiesText = new Label(style: Theme.Value)] }],
            },
            gold = PurseComponent.Of(PriceType.Gold),
            essence = PurseComponent.Of(PriceType.Essence),
            veskShards = new PurseComponent("DiamondOutline", Theme.Rarity[4]) { Tip = Texts.CurrencyVeskShards },
            tokens = PurseComponent.OfTokens(),
        ];
        if (middle != null)
            Insert(Children.ToList().IndexOf(info) + 1, middle);
    }

    // A layer, so that wiggling needs no painting.
    sealed class BackButton : Button
    {
        public BackButton()
            : base(icon: "ArrowLeftThick") => IsLayer = true;
    }
}
