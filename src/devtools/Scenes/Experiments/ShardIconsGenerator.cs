using Hollin;
using Hollin.Look;
using Hollin.Screens;
using Orrery.App;
using Orrery.UI;
using CardKind = Cindermoor.Interop.UnitType;

namespace Orrery.Console;

/// <summary>Writes a picture of each fighter's shards to <c>shards/TYPE.png</c> in the data folder, for use outside of the game.</summary>
public sealed class ShardIconsGenerator : Scenescript
{
    const int size = 512,
        shardsWidth = 230;

    readonly Label state = new("Nothing is written.") { Width = Length.Fill };
    readonly Flow icons = new() { Width = Length.Fill, Gap = 8 };
    ExperimentPanel panel = null!;

    public static void Fill(Scene scene) => new Sceneprop("Shard icons").Add<ShardIconsGenerator>();

    protected override void OnCreated()
    {
        SampleHoldings.Fill();
        panel = ExperimentPanel.Show("Shard icons", ExperimentPanel.Button("Render", Render), state, icons);
    }

    protected override void OnDestroyed()
    {
        panel.Hide(immediately: true);
        Clear();
    }

    public void Render()
    {
        Clear();
        var engine = Engine.current;
        using var studio = new Portraits();
        using var surface = engine.painting.CreateSurface(size, size);
        using var shards = studio.Take("goods/shards", Theme.Rarity[3], shardsWidth);
        int written = 0;
        foreach (int type in ServerConfigs.units!.Units.Where(static row => row.Type == CardKind.Unit).Select(static row => row.TypeId).Distinct())
        {
            if (CardPictures.ModelOf(type, 0) is not { } model)
                continue;
            using var fighter = studio.Take(model, Theme.Rarity[0], (int)(size / Portraits.tallness));
            var painter = surface.Begin(int2.zero, 1f, size, size);
            painter.Draw(fighter, new Rect((size - fighter.Width) / 2, size - fighter.Height, fighter.Width, fighter.Height));
            painter.Draw(shards, new Rect(size - shards.Width, size - shards.Height, shards.Width, shards.Height));
            var icon = new Picture(size, size, System.Runtime.InteropServices.MemoryMarshal.AsBytes(surface.Pixels).ToArray());
            icons.Add(new Image(icon) { Width = 130, Height = 130 });
            written += engine.data.Write($"shards/{type}.png", engine.painting.Encode(icon)) ? 1 : 0;
        }
        state.Text = $"{written} icons are in {Path.Combine(engine.data.folder ?? "memory", "shards")}.";
    }

    void Clear()
    {
        var shown = icons.Children.OfType<Image>().ToArray();
        icons.RemoveAll();
        foreach (var image in shown)
            image.Picture?.Dispose();
    }
}
