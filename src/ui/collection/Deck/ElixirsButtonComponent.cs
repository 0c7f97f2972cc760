using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Shows the elixirs in the deck. A press opens all elixirs.</summary>
public sealed class ElixirsButtonComponent : Button
{
    readonly ListPart<ElixirIconSlot> slots;

    public ElixirsButtonComponent()
    {
        Style = null;
        Padding = new Edges(16, 0, 16, 10);
        MinHeight = 0;
        Radius = Theme.TileRadius;
        Children =
        [
            new Column
            {
                Gap = 14,
                Align = Place.Top,
                Children =
                [
                    new Label(Texts.DeckElixirs, Theme.Heading with { Size = 24, Color = Theme.Mint }),
                    slots = new ListPart<ElixirIconSlot>(static () => new ElixirIconSlot()) { Arrangement = Arrangement.Column, Gap = 13 },
                ],
            },
        ];
    }

    /// <param name="elixirDeck">Null shows empty slots.</param>
    public void Setup(ElixirDeck? elixirDeck) =>
        slots.SetItems(
            ServerConfigs.GetElixirDeckSize(),
            (item, i) =>
            {
                var slot = elixirDeck?.Slots.FirstOrDefault(known => known.SlotId == i);
                item.Show(slot is { HasElixir: true } && ElixirsConfig.instance.TryGetElixirConfig(slot.ElixirId, out var config) ? config : null);
            }
        );

    sealed class ElixirIconSlot : Part
    {
        readonly Icon icon;
        Color rim;

        public ElixirIconSlot()
        {
            (Width, Height, Background) = (66, 66, new Look((p, area) => p.Outline(area.Inflate(-2), rim, 3, area.height / 2)));
            Add(icon = new Icon("", 36) { Anchor = Place.Center });
        }

        public void Show(ElixirsConfig.ElixirConfig? elixir)
        {
            var color = elixir?.color ?? Theme.Dim;
            (icon.Name, icon.Color, rim) = (elixir?.icon ?? "Plus", color, color.WithAlpha(elixir == null ? 0.4f : 0.85f));
            Repaint();
        }
    }
}
