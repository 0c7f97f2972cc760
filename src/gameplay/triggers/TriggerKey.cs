namespace Orrery.Gameplay;

/// <summary>Identifies a switch, timer, leaderboard or trigger, including the placed package to which it belongs.</summary>
public readonly struct TriggerKey(ulong key0, int key1) : IEquatable<TriggerKey>
{
    public readonly ulong key0 = key0;
    public readonly int key1 = key1;

    public bool Equals(TriggerKey other) => key0 == other.key0 && key1 == other.key1;

    public override bool Equals(object? other) => other is TriggerKey key && Equals(key);

    public override int GetHashCode() => unchecked((int)(uint)key0 ^ (int)(uint)(key0 >> 32)) * 397 ^ key1;
}
