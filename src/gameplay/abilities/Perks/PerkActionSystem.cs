namespace Orrery.Gameplay;

/// <summary>Applies one kind of action for each activation of this tick that contains it.</summary>
public abstract class PerkActionSystem<TAction> : SystemBase
    where TAction : struct, IStructComponent
{
    Filter activations;

    public override void OnConstruct() => activations = Filter.Create($"Filter-Perks-{GetType().Name}").With<PerkActivateEvent>().With<TAction>().Push();

    protected void ApplyAll()
    {
        foreach (var activation in activations)
            if (activation.Read<PerkActivateEvent>() is var happened && happened.triggerEntity.IsAlive())
                Apply(in happened, in activation.Read<TAction>(), in activation);
    }

    /// <param name="happened">The activation. Its trigger entity is alive.</param>
    protected abstract void Apply(in PerkActivateEvent happened, in TAction action, in Entity activation);
}

public abstract class PerkActionPre<TAction> : PerkActionSystem<TAction>, IAdvanceTickPre
    where TAction : struct, IStructComponent
{
    public void AdvanceTickPre(in float deltaTime) => ApplyAll();
}

public abstract class PerkActionTick<TAction> : PerkActionSystem<TAction>, IAdvanceTick
    where TAction : struct, IStructComponent
{
    public void AdvanceTick(in float deltaTime) => ApplyAll();
}

public abstract class PerkActionPost<TAction> : PerkActionSystem<TAction>, IAdvanceTickPost
    where TAction : struct, IStructComponent
{
    public void AdvanceTickPost(in float deltaTime) => ApplyAll();
}
