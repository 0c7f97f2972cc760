namespace Hollin.Screens;

partial class Part
{
    bool isKeptHidden;

    /// <summary>The part goes back to its list's pool and may be used for another item. Reset everything that belongs to the current one.</summary>
    protected virtual void OnReturnToPool() { }

    /// <summary>Keeps the part hidden until <see cref="ShowFilled"/> is called.</summary>
    internal void KeepHidden() => isKeptHidden = isWanted = true;

    /// <summary>Shows the part now that it is filled.</summary>
    internal void ShowFilled(bool immediately)
    {
        isKeptHidden = false;
        if (Parent is { IsOnScreen: true })
            ShowWithParent(immediately);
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
