using System.Numerics;

namespace Loam.ECS;

public static class Helpers
{
    /// <summary>The smallest power of two that is at least n; 0 for 0.</summary>
    public static uint NextPot(uint n) => n == 0 ? 0 : BitOperations.RoundUpToPowerOf2(n);

    public static int NextPot(int n) => (int)NextPot((uint)n);
}
