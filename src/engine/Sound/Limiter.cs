namespace Hollin;

/// <summary>
/// Amplifies the whole mix and keeps it below full scale. It looks slightly ahead, reduces the volume before a loud moment, and raises it slowly
/// afterwards.
/// </summary>
sealed class Limiter
{
    // 3 ms.
    const int ahead = 132;
    const float ceiling = 0.89f,
        secondsBack = 0.25f;

    static readonly float down = 1f - MathF.Exp(-6f / ahead),
        up = 1f - MathF.Exp(-1f / (secondsBack * Mixer.sampleRate));

    readonly float[] waiting = new float[2 * ahead],
        wanted = new float[ahead];
    int at,
        quietest;
    float share = 1f;

    public Limiter() => Array.Fill(wanted, 1f);

    /// <param name="block">Alternating left and right samples.</param>
    public void Run(Span<float> block, float boost)
    {
        for (int i = 0; i < block.Length; i += 2)
        {
            float left = block[i] * boost,
                right = block[i + 1] * boost;
            (block[i], waiting[2 * at]) = (waiting[2 * at], left);
            (block[i + 1], waiting[2 * at + 1]) = (waiting[2 * at + 1], right);
            float peak = math.max(MathF.Abs(left), MathF.Abs(right));
            wanted[at] = peak > ceiling ? ceiling / peak : 1f;
            if (wanted[at] <= wanted[quietest])
                quietest = at;
            else if (quietest == at)
                FindQuietest();
            float goal = wanted[quietest];
            share += (goal - share) * (goal < share ? down : up);
            block[i] = math.clamp(block[i] * share, -1f, 1f);
            block[i + 1] = math.clamp(block[i + 1] * share, -1f, 1f);
            at = at + 1 == ahead ? 0 : at + 1;
        }
    }

    void FindQuietest()
    {
        for (int i = 0; i < ahead; i++)
            if (wanted[i] < wanted[quietest])
                quietest = i;
    }
}
