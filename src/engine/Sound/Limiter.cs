namespace Hollin;

/// <summary>
/// Amplifies the whole mix and keeps it below full scale. It looks slightly ahead, reduces the volume before a loud moment, and raises it slowly
/// afterwards.
/// </summary>
sealed class Limiter
{
    // 3 ms.
    const int lookahead = 132;
    const float ceiling = 0.89f,
        releaseSeconds = 0.25f;

    static readonly float attack = 1f - MathF.Exp(-6f / lookahead),
        release = 1f - MathF.Exp(-1f / (releaseSeconds * Mixer.sampleRate));

    readonly float[] delayed = new float[2 * lookahead],
        gains = new float[lookahead];
    int at,
        lowestGain;
    float gain = 1f;

    public Limiter() => Array.Fill(gains, 1f);

    /// <param name="block">Alternating left and right samples.</param>
    public void Run(Span<float> block, float boost)
    {
        for (int i = 0; i < block.Length; i += 2)
        {
            float left = block[i] * boost,
                right = block[i + 1] * boost;
            (block[i], delayed[2 * at]) = (delayed[2 * at], left);
            (block[i + 1], delayed[2 * at + 1]) = (delayed[2 * at + 1], right);
            float peak = math.max(MathF.Abs(left), MathF.Abs(right));
            gains[at] = peak > ceiling ? ceiling / peak : 1f;
            if (gains[at] <= gains[lowestGain])
                lowestGain = at;
            else if (lowestGain == at)
                FindLowestGain();
            float goal = gains[lowestGain];
            gain += (goal - gain) * (goal < gain ? attack : release);
            block[i] = math.clamp(block[i] * gain, -1f, 1f);
            block[i + 1] = math.clamp(block[i + 1] * gain, -1f, 1f);
            at = at + 1 == lookahead ? 0 : at + 1;
        }
    }

    void FindLowestGain()
    {
        for (int i = 0; i < lookahead; i++)
            if (gains[i] < gains[lowestGain])
                lowestGain = i;
    }
}
