namespace Orrery.Gameplay;

/// <summary>A battle feature that loads assets before the battle starts; all such features load together.</summary>
public interface ILoadableFeature
{
    Task Load();
}
