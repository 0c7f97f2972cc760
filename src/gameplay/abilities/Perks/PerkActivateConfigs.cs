namespace Orrery.Gameplay;

/// <summary>The actions of an activation.</summary>
public struct PerkActivateConfigs : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}
