namespace Hollin.Modelling;

/// <summary>
/// Which fields of a shape take its second or third paint: one text for each row, one digit for each column, both
/// starting again at their end. <c>["2", "1"]</c> gives rings, <c>["12"]</c> gores.
/// </summary>
public readonly record struct Stripes(string[]? pattern, Paint? second, Paint? third)
{
    /// <summary>Null stands for the first paint.</summary>
    public Paint? At(int row, int column)
    {
        if (pattern == null)
            return null;
        string line = pattern[row % pattern.Length];
        return line[column % line.Length] switch
        {
            '2' => second,
            '3' => third,
            _ => null,
        };
    }
}
