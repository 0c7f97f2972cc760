using Backend.Accounts;
using Backend.Rules;
using Cindermoor.Interop;

namespace Orrery.Benchmarks.Year;

/// <summary>What comes and goes in a month.</summary>
sealed class Purse
{
    readonly Dictionary<string, (double Come, double Held)> goods = [];
    readonly Dictionary<(string Good, string Source), double> sources = [];

    /// <summary>What the player is doing.</summary>
    public string Source { get; set; } = "";

    public void Count(PlayerState before, PlayerState after)
    {
        Count("gold", Wallet.Balance(before, CurrencyType.Gold), Wallet.Balance(after, CurrencyType.Gold));
        Count("essence", Wallet.Balance(before, CurrencyType.Essence), Wallet.Balance(after, CurrencyType.Essence));
        Count("shards", before.Shards.Sum(shard => shard.Amount), after.Shards.Sum(shard => shard.Amount));
        Count("tokens", (double)(decimal)Wallet.Tokens(before).ToEther(), (double)(decimal)Wallet.Tokens(after).ToEther());
    }

    public IEnumerable<string> EndMonth(double mostSaved)
    {
        foreach (var (name, good) in goods.ToList())
        {
            if (good.Come <= 0)
                yield return $"No {name} had come";
            else if (good.Held > good.Come * mostSaved)
                yield return $"More {name} than {mostSaved} months bring lay there: {good.Held:0}, and {good.Come:0} had come";
            goods[name] = (0, good.Held);
        }
    }

    public void WriteSources(TextWriter output)
    {
        foreach (var good in sources.GroupBy(entry => entry.Key.Good))
            output.WriteLine(
                $"{good.Key}: {string.Join(", ", good.Where(entry => entry.Value != 0).OrderByDescending(entry => entry.Value).Select(entry => $"{entry.Key.Source} {entry.Value:+0;-0}"))}"
            );
    }

    public override string ToString() => string.Join(", ", goods.Select(good => $"{good.Key} +{good.Value.Come:0} = {good.Value.Held:0}"));

    void Count(string name, double before, double after)
    {
        double come = goods.GetValueOrDefault(name).Come;
        goods[name] = (come + Math.Max(0, after - before), after);
        sources[(name, Source)] = sources.GetValueOrDefault((name, Source)) + after - before;
    }
}
