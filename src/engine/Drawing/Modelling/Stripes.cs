namespace Hollin.Modelling;

/// <summary>
/// Selects the paint for each cell of a shape: one string for each row, one digit for each column. Both repeat at their end. <c>["2", "1"]</c> gives
/// rings, <c>["12"]</c> vertical stripes.
/// </summary>
public readonly record struct Stripes(string[]? pattern, Paint? second, Paint? third)
{
    /// <summary>Null for the first paint.</summary>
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
