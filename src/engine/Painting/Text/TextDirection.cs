namespace Hollin;

/// <summary>
/// Determines which letters run from right to left. As in Unicode's rules for mixed text, even levels run to the right and odd ones to the left. Explicit
/// direction marks aren't supported.
/// </summary>
static class TextDirection
{
    public static bool HasRightToLeft(string text)
    {
        foreach (char c in text)
            if (IsRightToLeft(c))
                return true;
        return false;
    }

    /// <summary>The levels of the letters in one paragraph.</summary>
    public static byte[] Levels(ReadOnlySpan<char> text)
    {
        var levels = new byte[text.Length];
        byte paragraph = FirstStrong(text),
            strong = paragraph;
        int neutralFrom = -1;
        for (int i = 0; i < text.Length; i++)
        {
            if (LevelOf(text[i], strong, paragraph) is not { } level)
            {
                neutralFrom = neutralFrom < 0 ? i : neutralFrom;
                continue;
            }
            byte before = neutralFrom > 0 ? Direction(levels[neutralFrom - 1]) : paragraph;
            if (neutralFrom >= 0)
                levels.AsSpan(neutralFrom, i - neutralFrom).Fill(before == Direction(level) ? Embedding(before, paragraph) : paragraph);
            neutralFrom = -1;
            levels[i] = level;
            if (!char.IsDigit(text[i]))
                strong = Direction(level);
        }
        if (neutralFrom >= 0)
            levels.AsSpan(neutralFrom).Fill(paragraph);
        return levels;
    }

    static byte FirstStrong(ReadOnlySpan<char> text)
    {
        foreach (char c in text)
            if (IsRightToLeft(c))
                return 1;
            else if (char.IsLetter(c))
                return 0;
        return 0;
    }

    static byte? LevelOf(char c, byte strong, byte paragraph)
    {
        if (IsRightToLeft(c))
            return 1;
        if (char.IsDigit(c))
            return strong == 1 ? (byte)2 : Embedding(0, paragraph);
        return char.IsLetter(c) || char.IsSurrogate(c) ? Embedding(0, paragraph) : null;
    }

    static byte Embedding(byte direction, byte paragraph) =>
        direction == 1 ? (byte)1
        : paragraph == 0 ? (byte)0
        : (byte)2;

    // A number between letters of the other direction counts as one of them.
    static byte Direction(byte level) => level == 0 ? (byte)0 : (byte)(level & 1);

    static bool IsRightToLeft(char c) =>
        c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFF' or '\u200F' && !char.IsDigit(c);
}
