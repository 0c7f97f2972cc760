namespace Hollin;

/// <summary>Work for one index of a parallel loop. It may write only what belongs to its own index.</summary>
public interface IWeftJob
{
    void Execute(int index);
}
