namespace Loam.ECS;

/// <summary>A group with resolved component types, and with the actions that can follow each action.</summary>
sealed class PlannedGroup
{
    public sealed class Node(GOAPAction action)
    {
        public readonly GOAPAction action = action;
        public readonly int[] with = IdsOf(action.conditions.with);
        public readonly int[] without = IdsOf(action.conditions.without);
        public readonly int[] effects = IdsOf(action.effects);
        public int[] neighbours = [];
    }

    public readonly GOAPGroup group;
    public readonly Node[] nodes;
    public readonly int[] goalTypes;

    public PlannedGroup(GOAPGroup group)
    {
        this.group = group;
        nodes = [.. group.actions.Select(static action => new Node(action))];
        goalTypes = IdsOf(group.goals.Select(static goal => goal.component));
        foreach (var node in nodes)
            node.neighbours = [.. Enumerable.Range(0, nodes.Length).Where(i => nodes[i] != node && nodes[i].with.Any(node.effects.Contains))];
    }

    static int[] IdsOf(IEnumerable<ComponentName> names) => [.. names.Select(static name => ComponentTypesRegistry.Get(name.type).id)];
}
