namespace Hollin.Screens;

partial class Part
{
    bool isHeldBack;

    /// <summary>The part leaves its place in a list and may come back with another item: forget what belongs to this one.</summary>
    protected virtual void OnReturnToPool() { }

    /// <summary>Keeps the part out of sight, whatever happens to it, until <see cref="JoinFilled"/>.</summary>
    internal void HoldBack() => isHeldBack = isWanted = true;

    /// <summary>Now it holds what it is to show.</summary>
    internal void JoinFilled(bool immediately)
    {
        isHeldBack = false;
        if (Parent is { IsOnScreen: true })
            JoinShow(immediately);
    }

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
