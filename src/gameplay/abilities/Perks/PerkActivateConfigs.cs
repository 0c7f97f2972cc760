namespace Orrery.Gameplay;

/// <summary>What an activation does.</summary>
public struct PerkActivateConfigs : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}
