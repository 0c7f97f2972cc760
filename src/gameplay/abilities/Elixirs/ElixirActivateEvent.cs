namespace Orrery.Gameplay;

/// <summary>An activation of an elixir, on an entity that lives for one tick. Its other components say what the elixir does.</summary>
public struct ElixirActivateEvent : IStructComponent
{
    /// <summary>What has caused it: a building, a unit, a bullet, a hit, or the player.</summary>
    public Entity triggerEntity;
    public Entity sourceUnit;
    public Entity targetUnit;

    /// <summary>The player who has the elixir.</summary>
    public Entity elixirOwner;
    public Entity elixirEntity;
}
