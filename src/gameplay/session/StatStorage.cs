namespace Orrery.Gameplay;

/// <summary>The latest samples in ascending order, with statistics. It contains one sample less than its size.</summary>
public sealed class StatStorage(int storageSize)
{
    readonly List<double> storedStat = [];

    public double min { get; private set; } = double.MaxValue;
    public double max { get; private set; } = double.MinValue;
    public double avg { get; private set; }

    /// <summary>The median.</summary>
    public double mean { get; private set; }

    public void AddValue(double value)
    {
        int at = 0;
        while (at < storedStat.Count && storedStat[at] <= value)
            at++;
        storedStat.Insert(at, value);
        // Removes an extreme sample instead of the oldest: a new low value replaces the highest, and a new high value the lowest.
        while (storedStat.Count >= storageSize && storedStat.Count > 0)
            storedStat.RemoveAt(at > storageSize / 2 ? 0 : storedStat.Count - 1);
        int count = storedStat.Count;
        if (count == 0)
        {
            avg = mean = 0.0;
            return;
        }
        (min, max) = (storedStat[0], storedStat[^1]);
        double sum = 0.0;
        for (int i = 0; i < count; i++)
            sum += storedStat[i];
        avg = sum / count;
        mean = (storedStat[(count - 1) / 2] + storedStat[count / 2]) * 0.5;
    }
}
