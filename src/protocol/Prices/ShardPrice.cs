namespace Cindermoor.Interop;

/// <summary>How a price in a fighter's shards is paid: vesk shards stand in for those that are missing.</summary>
public readonly record struct ShardPrice(int Own, int Vesk)
{
    /// <param name="held">How many of the fighter's own shards there are.</param>
    public static ShardPrice Of(int price, int held)
    {
        int own = Math.Min(price, held);
        return new ShardPrice(own, price - own);
    }
}
