namespace Loam.ECS.Pathfinding;

// Modifiers that can move.
public sealed partial class Pathfinding
{
    readonly List<GraphDynamicModifier> dynamicModifiersList = [];

    /// <summary>Applies modifiers that have moved.</summary>
    public void AdvanceTick(float deltaTime)
    {
        bool isChanged = false;
        foreach (var modifier in dynamicModifiersList)
            isChanged |= modifier.Apply();
        if (isChanged)
            ApplyModifiers();
    }

    public void RegisterDynamic(GraphDynamicModifier modifier)
    {
        if (dynamicModifiersList.Contains(modifier))
            return;
        dynamicModifiersList.Add(modifier);
        ApplyModifiers();
    }

    public void UnRegisterDynamic(GraphDynamicModifier modifier)
    {
        if (!dynamicModifiersList.Remove(modifier))
            return;
        modifier.ApplyForced(disabled: true);
        ApplyModifiers();
    }

    // All of them: one that moves away also clears nodes that others still block.
    void ApplyModifiers()
    {
        foreach (var modifier in dynamicModifiersList)
            modifier.ApplyForced(disabled: false);
        BuildAreas();
    }
}
