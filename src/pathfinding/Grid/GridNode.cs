namespace Loam.ECS.Pathfinding;

/// <summary>A cell of a <see cref="GridGraph"/>.</summary>
public sealed class GridNode : Node
{
    /// <summary>Column, layer, row: the axes z, y and x of the world.</summary>
    public int3 position;

    /// <summary>Distance to the next obstacle or border in cells, from 1. 0 means that there is room for every agent.</summary>
    public int erosion;

    /// <summary>One for each <see cref="GridGraph.Direction"/>.</summary>
    public readonly Connection[] connections = new Connection[GridGraphUtilities.DirectionCount];

    public override Connection[] GetConnections() => connections;

    public override BufferArray<Connection> GetAllConnections()
    {
        int customCount = customConnections?.Count ?? 0;
        var all = PoolArray<Connection>.Spawn(connections.Length + customCount);
        connections.CopyTo(all.AsSpan());
        customConnections?.AsSpan().CopyTo(all.AsSpan()[connections.Length..]);
        return all;
    }

    public override bool IsSuitable(in Constraint constraint) => base.IsSuitable(constraint) && HasRoomFor(constraint.agentSize, erosion);

    internal static bool HasRoomFor(int agentSize, int erosion) => agentSize < 1 || erosion == 0 || erosion > agentSize;

    public GridNodeData GetData()
    {
        var data = new GridNodeData
        {
            graphIndex = graph?.index ?? 0,
            index = index,
            position = position,
            worldPosition = worldPosition,
            penalty = (int)penalty,
            walkable = walkable ? (byte)1 : (byte)0,
            area = area,
            tag = tag,
            erosion = erosion,
            height = height,
        };
        connections.CopyTo(data.connections);
        return data;
    }

    public override void CopyFrom(Node other)
    {
        base.CopyFrom(other);
        var source = (GridNode)other;
        position = source.position;
        erosion = source.erosion;
        source.connections.CopyTo(connections, 0);
    }

    public override void OnRecycle()
    {
        base.OnRecycle();
        position = default;
        erosion = 0;
        Array.Fill(connections, Connection.NoConnection);
    }
}
