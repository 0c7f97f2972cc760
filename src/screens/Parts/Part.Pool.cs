namespace Hollin.Screens;

partial class Part
{
    /// <summary>The part leaves its place in a list and may come back with another item: forget what belongs to this one.</summary>
    protected virtual void OnReturnToPool() { }

    internal void ReturnToPool()
    {
        for (int i = 0; i < children.Count; i++)
        {
            children[i].isWanted = !children[i].IsHiddenByDefault;
            children[i].ReturnToPool();
        }
        OnReturnToPool();
        foreach (var module in modules)
            module.OnReturnToPool();
    }
}
