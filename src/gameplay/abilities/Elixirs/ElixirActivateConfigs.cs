namespace Orrery.Gameplay;

/// <summary>The actions of the elixir. Each activation creates one event for each entry.</summary>
public struct ElixirActivateConfigs : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}
