namespace Orrery.Gameplay;

/// <summary>Where the units of a group end: a square spiral around the target, without the cells that lie off the mesh.</summary>
struct GroupPlaces(float3 target, float distance)
{
    /// <summary>Cells that may lie in rocks, walls and water, one after the other, before the search for room ends.</summary>
    public const int maxSkipped = 300;

    NavMeshAgentProperties agent;
    float3 centre;
    bool hasCentre;

    /// <summary>A bit for each agent type whose mesh has no room left.</summary>
    int full;

    /// <summary>Cells of the spiral that have been looked at.</summary>
    public int used { get; private set; }

    /// <summary>The nearest place to the target once there is no room left.</summary>
    public float3 Next(in Entity unit)
    {
        ref readonly var properties = ref unit.Read<NavMeshAgentProperties>();
        var navigation = Worlds.current.GetFeature<PathfindingFeature>()!;
        if (!hasCentre || agent.agentTypeId != properties.agentTypeId || agent.areas != properties.areas)
        {
            (hasCentre, agent) = (true, properties);
            centre = PathfindingUtils.GetNearestOnNavMesh(navigation, properties.areas, properties.agentTypeId, target, from: unit.GetPosition());
        }
        int mesh = 1 << properties.agentTypeId;
        if ((full & mesh) != 0)
            return centre;
        for (int end = used + maxSkipped; used < end; )
        {
            var place = centre + UnitUtils.GetPositionOffsetInGroup(UnitUtils.GetOwner(in unit), used++, distance);
            if (PathfindingUtils.IsOnNavMesh(navigation, properties.areas, properties.agentTypeId, place))
                return place;
        }
        full |= mesh;
        return centre;
    }
}
