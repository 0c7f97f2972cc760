namespace Orrery.Meta;

public sealed partial class RankUp
{
    /// <summary>A recipe for a card of the target rarity: how many cards of each rarity it takes, and the price of all steps.</summary>
    public sealed class RankUpSchema
    {
        readonly int[] counts = new int[(int)Rarity.Mystic + 1];

        internal RankUpSchema(Rarity targetRarity, double priceUSD) => (this.targetRarity, this.priceUSD) = (targetRarity, priceUSD);

        public Rarity targetRarity { get; }

        public double priceUSD { get; private set; }

        /// <summary>Cards needed of each rarity, from the lowest.</summary>
        public IEnumerable<KeyValuePair<Rarity, int>> cardTypesCount =>
            counts.Select((count, rarity) => KeyValuePair.Create((Rarity)rarity, count)).Where(entry => entry.Value > 0);

        public int GetCount(Rarity rarity) => counts[(int)rarity];

        public RankUpSchema Clone()
        {
            var copy = new RankUpSchema(targetRarity, priceUSD);
            counts.CopyTo(copy.counts, 0);
            return copy;
        }

        /// <summary>Adds owned cards of this rarity.</summary>
        internal void Add(Rarity rarity, int count = 1) => counts[(int)rarity] += count;

        /// <summary>Adds a card made by another recipe.</summary>
        internal void Add(RankUpSchema addition)
        {
            priceUSD += addition.priceUSD;
            for (int i = 0; i < counts.Length; i++)
                counts[i] += addition.counts[i];
        }

        // PERF: this is called for each card on the screen, with up to a few dozen recipes.
        /// <param name="owned">How many cards of each rarity the player owns.</param>
        internal bool IsCoveredBy(int[] owned)
        {
            for (int i = 0; i < counts.Length; i++)
                if (owned[i] < counts[i])
                    return false;
            return true;
        }

        internal bool TakesSameCards(RankUpSchema other) => counts.AsSpan().SequenceEqual(other.counts);
    }
}
