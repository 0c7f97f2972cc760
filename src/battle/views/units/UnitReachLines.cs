using Loam.ECS;

namespace Orrery.Gameplay.Features.Gameplay.Core.Units.Views;

/// <summary>Draws on the ground how far a unit shoots, in the colour of its owner.</summary>
public sealed class UnitReachLines
{
    /// <summary>Left out, they are not drawn.</summary>
    public LineRenderer? minRange, maxRange;

    /// <summary>Points of a circle.</summary>
    public int segments = 50;

    public void Apply(in Entity entity, in Entity owner, UnitsFeature units, float3 position)
    {
        if (maxRange != null && entity.Has<UnitFireRangeRuntime>())
            Draw(maxRange, entity.Read<UnitFireRangeRuntime>().value, in owner, units, position);
        if (minRange != null && entity.Has<UnitFireMinRange>())
            Draw(minRange, entity.Read<UnitFireMinRange>().value, in owner, units, position);
    }

    void Draw(LineRenderer line, float range, in Entity owner, UnitsFeature units, float3 position)
    {
        line.SetWidth(units.viewRangesWidth, units.viewRangesWidth);
        line.color = owner.Read<PlayerData>().color.WithAlpha(units.viewRangesAlpha);
        ViewUtils.DrawRange(line, position, range, segments);
    }
}

/// <summary>Draws the sector in which the viewer's own unit can shoot.</summary>
public sealed class UnitSector
{
    public LineRenderer? lineRenderer;

    /// <summary>Points along the arc.</summary>
    public int segments = 20;

    /// <summary>Degrees from where the unit looks to the middle of the sector.</summary>
    public float startAngle;

    public void Apply(in Entity entity, bool isAlly, float3 position, float yaw)
    {
        if (lineRenderer == null)
            return;
        lineRenderer.enabled = isAlly;
        if (!isAlly)
            return;
        float angle = entity.Read<UnitFireCone>().angle, reach = entity.Read<UnitFireRangeRuntime>().value + entity.Read<NavMeshAgent>().radius;
        Span<float3> points = stackalloc float3[segments + 1];
        points[0] = position;
        for (int i = 0; i < segments; i++)
        {
            float turn = (angle / segments * i + startAngle - angle / 2f) * math.degToRad + yaw;
            points[i + 1] = position + new float3(math.sin(turn), 0f, math.cos(turn)) * reach;
        }
        lineRenderer.SetPositions(points);
    }
}
