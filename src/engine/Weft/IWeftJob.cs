namespace Hollin;

/// <summary>The work for one index of a parallel loop. It may only write data that belongs to this index.</summary>
public interface IWeftJob
{
    void Execute(int index);
}
