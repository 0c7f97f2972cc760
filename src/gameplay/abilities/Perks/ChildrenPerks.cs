namespace Orrery.Gameplay;

/// <summary>Additional perks that belong to this one.</summary>
public struct ChildrenPerks : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}
