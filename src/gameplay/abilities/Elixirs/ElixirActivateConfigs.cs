namespace Orrery.Gameplay;

/// <summary>What each activation does: one event for each entry.</summary>
public struct ElixirActivateConfigs : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}
