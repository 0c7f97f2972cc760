namespace Orrery.Gameplay;

/// <summary>Applies one kind of action to the entities that activated an elixir in this tick.</summary>
public abstract class ElixirActionSystem<TAction> : SystemBase
    where TAction : struct, IStructComponent
{
    Filter activations;

    public override void OnConstruct() => activations = Filter.Create($"Filter-{GetType().Name}").With<ElixirActivateEvent>().With<TAction>().Push();

    protected void ApplyAll()
    {
        foreach (var activation in activations)
            if (activation.Read<ElixirActivateEvent>().triggerEntity is var trigger && trigger.IsAlive())
                Apply(in trigger, in activation.Read<TAction>());
    }

    /// <param name="trigger">A living entity, which may lack the component that the action changes.</param>
    protected abstract void Apply(in Entity trigger, in TAction action);
}
