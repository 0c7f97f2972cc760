namespace Orrery.Gameplay;

/// <summary>Components that each activation changes on the entity that caused it.</summary>
public struct ElixirSourceConfigsOverride : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}
