namespace Orrery.Gameplay;

/// <summary>On an entity of one tick: an elixir acts. What it does stands beside it.</summary>
public struct ElixirActivateEvent : IStructComponent
{
    /// <summary>What has caused it: a building, a unit, a bullet, a hit, or the player.</summary>
    public Entity triggerEntity;
    public Entity sourceUnit;
    public Entity targetUnit;

    /// <summary>The player.</summary>
    public Entity elixirOwner;
    public Entity elixirEntity;
}
