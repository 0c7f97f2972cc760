namespace Loam.ECS;

/// <summary>The methods of a module that are called.</summary>
[Flags]
public enum ActionEvent
{
    None = 0,
    PerformBegin = 1,
    Perform = 2,
    PerformComplete = 4,
    CanRunPrepare = 8,
    GetCost = 16,
    IsDone = 32,
    OnAwake = 64,
    OnDispose = 128,
}

/// <summary>A part of an action's behaviour that several actions can share.</summary>
public abstract class GOAPActionModule
{
    public virtual ActionEvent requiredEvents => ActionEvent.None;

    public virtual void Perform(in Entity agent) { }

    public virtual float GetCost(in Entity agent) => 1f;

    public virtual bool IsDone(in Entity agent) => false;

    public virtual void PerformBegin(in Entity agent) { }

    public virtual void OnComplete(in Entity agent) { }

    public virtual bool CanRunPrepare(in Entity agent) => true;

    public virtual void OnDispose() { }

    public virtual void OnAwake() { }
}

/// <summary>An action that consists of modules. If several modules return a value, the last one is used.</summary>
public class GOAPGenericAction : GOAPAction
{
    public GOAPActionModule[] items = [];

    public override float GetCost(in Entity agent) => Last(ActionEvent.GetCost)?.GetCost(agent) ?? cost;

    public override bool IsDone(in Entity agent) => Last(ActionEvent.IsDone)?.IsDone(agent) ?? true;

    public override bool CanRunPrepare(in Entity agent) => Last(ActionEvent.CanRunPrepare)?.CanRunPrepare(agent) ?? true;

    public override void PerformBegin(in Entity agent)
    {
        base.PerformBegin(agent);
        foreach (var module in items)
            if ((module.requiredEvents & ActionEvent.PerformBegin) != 0)
                module.PerformBegin(agent);
    }

    public override void Perform(in Entity agent)
    {
        base.Perform(agent);
        foreach (var module in items)
            if ((module.requiredEvents & ActionEvent.Perform) != 0)
                module.Perform(agent);
    }

    public override void OnComplete(in Entity agent)
    {
        base.OnComplete(agent);
        foreach (var module in items)
            if ((module.requiredEvents & ActionEvent.PerformComplete) != 0)
                module.OnComplete(agent);
    }

    protected override void OnAwake()
    {
        foreach (var module in items)
            if ((module.requiredEvents & ActionEvent.OnAwake) != 0)
                module.OnAwake();
    }

    protected internal override void Dispose()
    {
        foreach (var module in items)
            if ((module.requiredEvents & ActionEvent.OnDispose) != 0)
                module.OnDispose();
    }

    GOAPActionModule? Last(ActionEvent question)
    {
        for (int i = items.Length - 1; i >= 0; i--)
            if ((items[i].requiredEvents & question) != 0)
                return items[i];
        return null;
    }
}
