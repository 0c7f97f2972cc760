using Hollin;

namespace Loam.ECS;

/// <summary>The work for one entity of a bag.</summary>
public interface IWeftFilterBag
{
    void Execute(FilterBag bag, int index);
}

public static class IFilterBagWeftExtensions
{
    /// <summary>Runs the job for each index of the bag on several threads, and returns when all are finished.</summary>
    public static void Schedule<TJob>(this TJob jobData, FilterBag bag)
        where TJob : struct, IWeftFilterBag
    {
        var loop = new Loop<TJob>(jobData, bag);
        Weft.For(bag.Length, MathUtils.GetScheduleBatchCount(bag.Length), ref loop);
    }

    struct Loop<TJob>(TJob job, FilterBag bag) : IWeftJob
        where TJob : struct, IWeftFilterBag
    {
        TJob job = job;

        public void Execute(int index) => job.Execute(bag, index);
    }
}
