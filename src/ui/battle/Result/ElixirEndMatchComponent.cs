using System.Globalization;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The elixir that a player had in this battle, and how many of them it has cost.</summary>
sealed class ElixirEndMatchComponent : Part
{
    static readonly Look ground = new(static (p, area) => p.Fill(area, Theme.Ink.WithAlpha(0.45f), 14));

    readonly ElixirFlask elixirIcon = new(72);
    readonly Label textElixirName,
        textElixirEffect,
        elixirDelta;

    public ElixirEndMatchComponent()
    {
        Arrangement = Arrangement.Row;
        Align = Place.Left;
        Width = Length.Fill;
        Padding = new Edges(20, 14);
        Gap = 20;
        Background = ground;
        IsHiddenByDefault = true;
        Transition = Theme.PanelTransition;
        Children =
        [
            elixirIcon,
            new Column
            {
                Width = Length.Fill,
                Align = Place.Left,
                Children =
                [
                    textElixirName = new Label("", Theme.Heading with { Size = 26 }),
                    textElixirEffect = new Label("", Theme.Note with { Color = Theme.Mint }),
                ],
            },
            elixirDelta = new Label("", Theme.Value with { Size = 26 }),
        ];
    }

    public void SetData(in ElixirsConfig.ElixirConfig elixir, int delta)
    {
        elixirIcon.Show(elixir.id);
        (textElixirName.Text, textElixirEffect.Text) = (elixir.name?.ToString() ?? "", elixir.buffs?.ToString() ?? "");
        elixirDelta.IsShown = delta != 0;
        elixirDelta.Text = delta.ToString(CultureInfo.InvariantCulture);
        Show();
    }
}
