namespace Orrery.UI;

/// <summary>What cells of one board share, so that one reward is collected at a time.</summary>
public interface ICollectionLocker
{
    bool IsLocked { get; }
    void LockCollection();
    void UnlockCollection();
}
