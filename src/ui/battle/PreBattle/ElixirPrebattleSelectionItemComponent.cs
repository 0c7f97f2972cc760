using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A bottle that can be taken into the battle; small under the cards of a player who has taken it.</summary>
sealed class ElixirPrebattleSelectionItemComponent : Button
{
    readonly bool isLarge;
    readonly ElixirFlask elixirIcon;
    readonly Label textElixirCount,
        textElixirName,
        textElixirEffect;
    Action<int>? onSelect;
    int index,
        shownElixir;
    bool selected;

    public ElixirPrebattleSelectionItemComponent(bool isLarge)
    {
        this.isLarge = isLarge;
        Style = null;
        Padding = 0;
        MinHeight = 0;
        Radius = Theme.TileRadius;
        Pressed = () =>
        {
            onSelect?.Invoke(selected ? -1 : index);
            IgnoreSecondPress();
        };
        elixirIcon = new ElixirFlask(isLarge ? 165 : 76);
        textElixirCount = new Label("", Theme.Value with { Size = 32 })
        {
            IsFloating = isLarge,
            Anchor = Place.TopRight,
            Offset = isLarge ? new float2(-30, 22) : float2.zero,
        };
        textElixirName = new Label("", Theme.Heading with { Size = isLarge ? 31 : 27 });
        textElixirEffect = new Label("", (isLarge ? Theme.Body : Theme.Note) with { Color = Theme.Mint })
        {
            IsBalanced = isLarge,
            Align = isLarge ? Place.Top : Place.TopLeft,
        };
        if (isLarge)
            BuildTile();
        else
            BuildLine();
    }

    /// <summary>An elixir that the game does not know leaves what was shown before.</summary>
    /// <param name="onSelect">Gets the index, or -1 when the choice is taken back. Without it the bottle is only shown.</param>
    public void SetData(int elixirId, int elixirsAmount, int index, bool selected, Action<int>? onSelect)
    {
        (this.index, this.selected, this.onSelect) = (index, selected, onSelect);
        IsInteractable = TakesPointer = onSelect != null;
        textElixirCount.IsShown = elixirsAmount > 0;
        textElixirCount.Text = $"x{elixirsAmount}";
        if (ElixirsConfig.instance.TryGetElixirConfig(elixirId, out var elixir))
            ShowElixir(in elixir);
    }

    void ShowElixir(in ElixirsConfig.ElixirConfig elixir)
    {
        (textElixirName.Text, textElixirEffect.Text) = (elixir.name, elixir.buffs);
        if (isLarge)
            (Background, Shift) = (
                (selected ? frameSelected : frameNotSelected).With(Theme.Glow(elixir.color, new float2(240, 105), 200)),
                new float2(0, selected ? -12 : 0)
            );
        if (shownElixir == elixir.id)
            return;
        shownElixir = elixir.id;
        elixirIcon.Show(elixir.id);
    }

    static readonly Look frameNotSelected = Theme.Tile;

    static readonly Look frameSelected = new Look(
        static (p, area) =>
        {
            p.Shadow(area, 20, Theme.Amber.WithAlpha(0.8f), 30);
            p.Fill(area.Inflate(5), Theme.Amber, 25);
        },
        60
    ).With(Theme.Tile);

    void BuildTile()
    {
        (Width, Height) = (480, 326);
        Children =
        [
            new Column
            {
                Anchor = Place.Top,
                Margin = new Edges(25, 14),
                Align = Place.Top,
                Gap = 6,
                Children = [elixirIcon, textElixirName, textElixirEffect],
            },
            textElixirCount,
        ];
    }

    void BuildLine()
    {
        (Width, Background) = (Length.Fill, Theme.Well);
        Children =
        [
            new Row
            {
                Width = Length.Fill,
                Padding = new Edges(18, 8),
                Gap = 18,
                Children = [elixirIcon, new Column { Children = [textElixirName, textElixirEffect] }, new Space(), textElixirCount],
            },
        ];
    }
}
