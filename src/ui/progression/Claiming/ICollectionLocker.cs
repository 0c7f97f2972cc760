namespace Orrery.UI;

/// <summary>Lets the cells of a board collect only one reward at a time.</summary>
public interface ICollectionLocker
{
    bool IsLocked { get; }
    void LockCollection();
    void UnlockCollection();
}
