using Hollin;
using Hollin.Look;
using Hollin.Modelling;
using Hollin.Screens;
using Orrery.UI;

namespace Orrery.Console;

/// <summary>Cards of every rarity and in every condition, signs of all sides, drops.</summary>
sealed class CardsScreen : Screen
{
    static readonly string[] fighters = ["fiddler", "needler", "sprats", "lampwright", "piper", "angler", "skate", "urchineer", "bulwark", "nautilus"];

    readonly List<CardFace> cards = [];

    public CardsScreen()
    {
        CoversAll = true;
        Add(new BackdropView(BackdropKind.Battle));
        Add(new Column
        {
            Width = Length.Fill, Gap = 40, Margin = Theme.Margin,
            Children =
            [
                new Label("Cards", Theme.ScreenTitle),
                Row(10, 205, static (card, i) => (card.Rarity, card.Cost, card.Level, card.CanGrow) = (i % 7, i + 1, 10 - i, i % 4 == 1)),
                Row(10, 140, static (card, i) => (card.Condition, card.Cooling, card.SecondsLeft, card.Rarity, card.Cost, card.Level) = ((CardCondition)(i % 5), 0.45f, 3, i % 7, 3, 5)),
                new Row { Gap = 30, Children = [.. Enumerable.Range(0, 9).Select(static i => new Emblem(i)), new ManaDrop { Text = "14" }, new ManaDrop(24) { Text = "18", IsEnough = false }] },
            ],
        });
    }

    public static void Fill(Scene scene) => ScreenStack.current.Show<CardsScreen>(immediately: true);

    protected override void OnInit()
    {
        using var studio = new Portraits();
        for (int i = 0; i < cards.Count; i++)
        {
            var model = Engine.current.assets.Load<ModelAsset>($"fighters/{fighters[i % fighters.Length]}", this);
            (cards[i].Name, cards[i].Copies) = (char.ToUpperInvariant(model.name[0]) + model.name[1..], (i % 4, 3));
            cards[i].Portrait = studio.Take(model, Theme.Rarity[cards[i].Rarity], 240);
        }
    }

    Row Row(int count, float width, Action<CardFace, int> fill)
    {
        var row = new Row { Gap = 24 };
        for (int i = 0; i < count; i++)
        {
            var card = new CardFace(width);
            fill(card, i);
            cards.Add(card);
            row.Add(card);
        }
        return row;
    }
}
