namespace Orrery.Gameplay;

public struct UnitViewSourceUI : IComponentStatic
{
    public Tessform? source;
}

/// <summary>The unit's view in the battle.</summary>
public struct UnitViewSource : IComponentStatic, IComponentInitializable
{
    public Tessform? unitView;

    public readonly void Initialize(in Entity entity) => entity.Set(new UnitViewSourceRuntime());
}

/// <summary>The unit's view hasn't been created yet.</summary>
public struct UnitViewSourceRuntime : IStructComponent;
