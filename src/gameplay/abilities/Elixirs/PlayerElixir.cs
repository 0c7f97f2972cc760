namespace Orrery.Gameplay;

/// <summary>The elixir that the player has chosen; below 1 for none.</summary>
public struct PlayerElixir : IStructComponent
{
    public int elixirId;
}
