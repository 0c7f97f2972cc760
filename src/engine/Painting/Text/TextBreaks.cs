namespace Hollin;

/// <summary>Finds the positions at which a line can end.</summary>
static class TextBreaks
{
    /// <summary>Whether a new line can start with the letter at this index.</summary>
    public static bool CanBreakBefore(string text, int index)
    {
        char before = text[index - 1],
            c = text[index];
        if (before == '\n' || c == '\n')
            return true;
        if (char.IsWhiteSpace(c) || before == '\u00A0' || c == '\u2060')
            return false;
        if (char.IsWhiteSpace(before))
            return true;
        if (before is '-' or '\u2010' or '\u2013' or '/' && index > 1)
            return char.IsLetter(c) && char.IsLetterOrDigit(text[index - 2]);
        if (before == RichText.IconMark || c == RichText.IconMark)
            return false;
        return (IsIdeograph(before) || IsIdeograph(c)) && !NeverFirst(c) && !NeverLast(before);
    }

    static bool IsIdeograph(char c) =>
        c is >= '\u2E80' and <= '\u9FFF' or >= '\uAC00' and <= '\uD7AF' or >= '\uF900' and <= '\uFAFF' or >= '\uFF00' and <= '\uFFEF';

    static bool NeverFirst(char c) =>
        "、。，．・：；？！゛゜´｀¨ヽヾゝゞ々ー—…‥’”）〕］｝〉》」』】ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ,.:;!?)]}%".Contains(c);

    static bool NeverLast(char c) => "‘“（〔［｛〈《「『【([{$".Contains(c);
}
