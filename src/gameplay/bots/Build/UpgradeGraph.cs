namespace Orrery.Gameplay;

/// <summary>
/// Contains which buildings can be upgraded to which, and finds the shortest chain between two of them. This only depends on the map and the templates, so
/// all peers have the same graph.
/// </summary>
public sealed class UpgradeGraph
{
    readonly Dictionary<int, UpgradeNode> nodes = [];
    readonly Dictionary<(int from, int to), List<int>> upgradeStepCache = [];

    /// <summary>Whether the nodes are linked, so that paths can be searched.</summary>
    public bool isScanned { get; private set; }

    /// <summary>Returns false, without a change, if the type was already added.</summary>
    public bool AddNode(int id, IsConvertable.Item[]? to) => nodes.TryAdd(id, new UpgradeNode(id, to ?? []));

    public void Clear()
    {
        isScanned = false;
        nodes.Clear();
        upgradeStepCache.Clear();
    }

    public void ScanGraph()
    {
        upgradeStepCache.Clear();
        foreach (var node in nodes.Values)
            node.Cleanup();
        foreach (var node in nodes.Values)
            node.ScanLinks(nodes);
        isScanned = true;
    }

    /// <summary>
    /// Returns the shortest chain of upgrades, including both ends, so the second type is the next one to order. Null if there is none. Of several equally
    /// short chains, the one that the buildings list first is used. Don't modify the list.
    /// </summary>
    public List<int>? FindNextUpgradeSteps(int from, int to)
    {
        if (upgradeStepCache.TryGetValue((from, to), out var known))
            return known;
        if (from == to || !nodes.TryGetValue(from, out var start) || !nodes.TryGetValue(to, out var target) || !Weigh(start, target))
            return null;
        var path = new List<int> { from };
        for (var node = start; node != target; path.Add(node.id))
            node = node.toNodes.Find(next => next.pathWeight == node.pathWeight - 1)!;
        return upgradeStepCache[(from, to)] = path;
    }

    /// <summary>Searches backwards from the target, level by level, until it reaches the start.</summary>
    bool Weigh(UpgradeNode start, UpgradeNode target)
    {
        foreach (var node in nodes.Values)
            node.pathWeight = 0;
        target.pathWeight = 1;
        var waiting = new Queue<UpgradeNode>([target]);
        while (waiting.TryDequeue(out var node) && (start.pathWeight == 0 || node.pathWeight < start.pathWeight))
            foreach (var before in node.fromNodes)
                if (before.pathWeight == 0)
                {
                    before.pathWeight = node.pathWeight + 1;
                    waiting.Enqueue(before);
                }
        return start.pathWeight > 0;
    }

    public sealed class UpgradeNode(int id, IsConvertable.Item[] to)
    {
        public readonly int id = id;

        /// <summary>In the order in which the building lists its upgrades.</summary>
        public readonly List<UpgradeNode> toNodes = [];
        public readonly List<UpgradeNode> fromNodes = [];

        /// <summary>Result of the last search: 1 for the target, plus 1 for each step away from it; 0 if the node wasn't reached.</summary>
        public int pathWeight = -1;

        public void Cleanup()
        {
            toNodes.Clear();
            fromNodes.Clear();
        }

        public void ScanLinks(Dictionary<int, UpgradeNode> nodes)
        {
            foreach (var offer in to)
            {
                if (!nodes.TryGetValue(offer.unitType, out var node))
                    continue;
                toNodes.Add(node);
                node.fromNodes.Add(this);
            }
        }
    }
}
