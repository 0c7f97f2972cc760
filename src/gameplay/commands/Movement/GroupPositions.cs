namespace Orrery.Gameplay;

/// <summary>Final positions for the units of a group, in a square spiral around the target. Positions outside the navigation mesh are skipped.</summary>
struct GroupPositions(float3 target, float distance)
{
    /// <summary>The search ends after this many consecutive cells in rocks, walls or water.</summary>
    public const int maxSkipped = 300;

    NavMeshAgentProperties agent;
    float3 centre;
    bool hasCentre;

    /// <summary>One bit for each agent type whose mesh has no free positions left.</summary>
    int fullMeshes;

    /// <summary>Number of cells that have been checked.</summary>
    public int used { get; private set; }

    /// <summary>Returns the next free position. If there are none left, returns the position nearest to the target.</summary>
    public float3 Next(in Entity unit)
    {
        ref readonly var properties = ref unit.Read<NavMeshAgentProperties>();
        var navigation = Worlds.current.GetFeature<PathfindingFeature>()!;
        if (!hasCentre || agent.agentTypeId != properties.agentTypeId || agent.areas != properties.areas)
        {
            (hasCentre, agent) = (true, properties);
            centre = PathfindingUtils.GetNearestOnNavMesh(in unit, target);
        }
        int mesh = 1 << properties.agentTypeId;
        if ((fullMeshes & mesh) != 0)
            return centre;
        for (int end = used + maxSkipped; used < end; )
        {
            var position = centre + UnitUtils.GetPositionOffsetInGroup(UnitUtils.GetOwner(in unit), used++, distance);
            if (PathfindingUtils.IsOnNavMesh(navigation, properties.areas, properties.agentTypeId, position))
                return position;
        }
        fullMeshes |= mesh;
        return centre;
    }
}
