namespace Orrery.Gameplay;

/// <summary>An activation of an elixir, on an entity that lasts for one tick. The entity's other components are the elixir's actions.</summary>
public struct ElixirActivateEvent : IStructComponent
{
    /// <summary>The entity that activated the elixir: a building, unit, bullet, hit or player.</summary>
    public Entity triggerEntity;
    public Entity sourceUnit;
    public Entity targetUnit;

    /// <summary>The player who has the elixir.</summary>
    public Entity elixirOwner;
    public Entity elixirEntity;
}
