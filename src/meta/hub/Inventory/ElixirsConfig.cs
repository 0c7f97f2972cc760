namespace Orrery.Meta;

/// <summary>How elixirs look and what they are called.</summary>
[SingleConfigResource("configs/Meta/ElixirsConfig")]
public sealed class ElixirsConfig : SingleConfig<ElixirsConfig>
{
    public ElixirConfig[] configs = [];

    /// <summary>Elixirs without an entry are not shown.</summary>
    public bool HasElixirConfig(int id) => TryGetElixirConfig(id, out _);

    public bool TryGetElixirConfig(int id, out ElixirConfig config)
    {
        int index = Array.FindIndex(configs, entry => entry.id == id);
        config = index < 0 ? default : configs[index];
        return index >= 0;
    }

    public struct ElixirConfig
    {
        public int id;

        /// <summary>Name of an icon.</summary>
        public string? icon;

        /// <summary>The colour of the icon, and of the liquid.</summary>
        public Color color;

        public TextRef? name;
        public TextRef? description;

        /// <summary>The elixir's effects, in numbers.</summary>
        public TextRef? buffs;
    }
}
