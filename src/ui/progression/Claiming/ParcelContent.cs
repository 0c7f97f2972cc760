using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The content of a parcel with amounts, or the elixirs that it may contain.</summary>
public sealed class ParcelContent : Part
{
    readonly record struct Thing(RewardsConfig.RewardDescription look, string amount, Reward? reward = null);

    readonly ListPart<ThingView> things = new(static () => new ThingView())
    {
        Arrangement = Arrangement.Grid(2),
        Width = Length.Fill,
        Gap = 8,
    };

    public ParcelContent()
    {
        Width = Length.Fill;
        Add(things);
    }

    public Part SetInfo(Reward? parcel)
    {
        Thing[] content = parcel?.GetConfigsCurrentLeague() is { } configs ? [.. ThingsIn(configs)] : [];
        // Twelve elixirs would push the price out of the window.
        things.Arrangement = Arrangement.Grid(content.Length > 8 ? 3 : 2);
        things.SetItems(content, static (view, thing) => view.Show(thing));
        return this;
    }

    /// <summary>As text, for a tooltip.</summary>
    public static string InWords(Reward parcel, Reward.Configs? content)
    {
        var things = content == null ? [] : ThingsIn(content);
        return string.Join('\n', things.Select(static thing => $"{thing.look.name} {thing.amount}").Prepend($"{parcel.GetDescription().description}"));
    }

    static IEnumerable<Thing> ThingsIn(Reward.Configs content)
    {
        foreach (var (id, count) in content.packs.SelectMany(static pack => pack.packs))
            if (Metagame.rewards.GetReward(id) is { } reward)
                yield return new Thing(
                    reward.GetDescription(),
                    RewardPreview.QuantityOf(reward, reward.GetConfigsCurrentLeague(), count) ?? (count > 1 ? $"x{count}" : ""),
                    reward
                );
        content.GetCurrenciesMinMaxSum(out int min, out int max, CurrencyType.Essence);
        if (max > 0)
            yield return new Thing(
                new()
                {
                    name = Texts.CurrencyEssence,
                    color = Theme.Tide,
                    tessform = new("goods/essence"),
                },
                RewardPreview.Range(min, max)
            );
        foreach (var drop in content.elixirs)
            if (ElixirsConfig.instance.TryGetElixirConfig(drop.elixirId, out var elixir))
                yield return new Thing(
                    new()
                    {
                        name = elixir.name,
                        color = elixir.color,
                        tessform = new(ElixirFlask.ModelOf(drop.elixirId)),
                    },
                    ""
                );
    }

    sealed class ThingView : Part
    {
        const float size = 76;

        readonly RewardViewContainerComponent picture = new(size) { Width = size, Height = size };
        readonly Label name = new(style: Theme.Heading with { Size = 28 })
        {
            Width = Length.Fill,
            MaxLines = 1,
            SmallestScale = 0.7f,
        };
        readonly Label amount = new(style: Theme.Value with { Color = Theme.Amber });

        public ThingView()
        {
            Arrangement = Arrangement.Row;
            Width = Length.Fill;
            Gap = 16;
            Align = Place.Left;
            Children =
            [
                picture,
                new Column
                {
                    Width = Length.Fill,
                    Gap = 2,
                    Children = [name, amount],
                },
            ];
        }

        public void Show(in Thing thing)
        {
            picture.SetInfo(thing.look, thing.reward?.type ?? RewardType.None, thing.reward?.GetConfigsCurrentLeague());
            (name.Text, amount.Text, amount.IsShown) = (thing.look.name, thing.amount, thing.amount.Length > 0);
        }
    }
}
