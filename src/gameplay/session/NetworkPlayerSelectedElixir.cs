namespace Orrery.Gameplay;

/// <summary>The player has chosen an elixir before the battle, or no elixir.</summary>
public struct NetworkPlayerSelectedElixir : IMarker
{
    /// <summary>-1 for no elixir.</summary>
    public int elixirId;
}
