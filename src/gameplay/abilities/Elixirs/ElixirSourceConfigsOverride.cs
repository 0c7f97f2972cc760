namespace Orrery.Gameplay;

/// <summary>What an activation changes on whatever has caused it.</summary>
public struct ElixirSourceConfigsOverride : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}
