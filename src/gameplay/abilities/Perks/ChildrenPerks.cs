namespace Orrery.Gameplay;

/// <summary>Further perks that come with this one.</summary>
public struct ChildrenPerks : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}
