using Path = Loam.ECS.Pathfinding.Path;

namespace Orrery.Views;

/// <summary>
/// Shows where a unit will go: its path on the navigation mesh as a row of signs, or a <see cref="PathArrow"/> straight to what it points at. It only
/// searches for a new path when the end has moved.
/// </summary>
public sealed class PathRenderer : Scenescript
{
    // Points that are closer together than this count as equal.
    const float tolerance = 9.9999994e-11f;

    /// <summary>Curves the path through about so many of its corners; 0 shows it as it was found.</summary>
    public int controlPoints = 12;

    /// <summary>The number of points in the curve at each corner.</summary>
    public int smoothPoints = 8;

    /// <summary>True shows the path, false the arrow.</summary>
    public bool buildPath { get; set; } = true;

    /// <summary>1 for all of the way, 0 for nothing: the start moves towards the end.</summary>
    public float lifetime = 1f;

    public Color color = Color.white;

    readonly List<float3> points = [];
    float3? prevTo,
        prevFrom;
    float3 arrowFrom,
        arrowTo;
    Path path;

    public PathArrow arrow { get; private set; } = null!;

    protected override void OnCreated() => arrow = prop.Add<PathArrow>();

    /// <summary>Shows the path of a unit in the battle.</summary>
    public void UpdatePath(in Entity unit, float3 from, float3 to) =>
        UpdatePath(from, to, UnitMovementUtils.GetPathConstraints(in unit), unit.Read<UnitMovementLayerRuntime>().value);

    /// <summary>Shows the path of a unit that does not exist yet.</summary>
    public void UpdatePath(DataConfig unit, float3 from, float3 to) =>
        UpdatePath(from, to, UnitMovementUtils.GetPathConstraints(unit), unit.Read<UnitMovementLayer>().value);

    /// <summary>Moves the start towards the end, until nothing is left.</summary>
    public void FadeOut(float seconds)
    {
        StopFading();
        Engine.current.tweens.Start(
            new Tween
            {
                tag = this,
                from = 1f,
                to = 0f,
                seconds = seconds,
                update = t => lifetime = t,
                complete = Clear,
            }
        );
    }

    public void StopFading()
    {
        Engine.current.tweens.StopSilently(this);
        lifetime = 1f;
    }

    public void Clear()
    {
        points.Clear();
        arrow.Hide();
        path.Recycle();
        (prevTo, prevFrom) = (null, null);
    }

    protected override void OnUpdate(float delta)
    {
        if (arrow.isShown)
            arrow.Show(math.lerp(arrowTo, arrowFrom, math.clamp(lifetime, 0f, 1f)), arrowTo);
        if (points.Count < 2 || lifetime <= 0f)
            return;
        int skipped = (int)((1f - math.clamp(lifetime, 0f, 1f)) * (points.Count - 1));
        BattleStage.instance.picture.sprites.Path(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(points)[skipped..], color);
    }

    protected override void OnDestroyed()
    {
        Engine.current.tweens.StopSilently(this);
        path.Recycle();
    }

    void UpdatePath(float3 from, float3 to, Constraint constraint, Layer layer)
    {
        if (!buildPath)
        {
            Clear();
            (arrowFrom, arrowTo) = (from, to);
            arrow.Show(arrowFrom, arrowTo);
            return;
        }
        arrow.Hide();
        if (prevTo is { } lastTo && math.distancesq(lastTo, to) < tolerance)
        {
            if (prevFrom is { } lastFrom && math.distancesq(lastFrom, from) < tolerance)
                return;
            prevFrom = from;
        }
        else
        {
            path.Recycle();
            constraint.agentSize = 0;
            constraint.graphMask = 1 << PathfindingUtils.GetGraphByLayer(layer);
            path = Worlds.current.GetFeature<PathfindingFeature>()!.CalculatePath(from, to, constraint, cacheEnabled: true);
            prevTo = to;
        }
        if (!path.isFound)
            return;
        DrawPath(from, to);
    }

    void DrawPath(in float3 from, in float3 to)
    {
        points.Clear();
        var corners = path.navMeshPoints!;
        if (controlPoints < 1)
        {
            for (int i = 0; i < corners.Count; i++)
                points.Add(corners[i]);
            return;
        }
        var controls = PoolListCopyable<float3>.Spawn(corners.Count + 2);
        controls.Add(from);
        int step = Math.Max(1, (corners.Count + 1) / controlPoints);
        for (int i = 0; i < corners.Count; i += step)
            controls.Add(corners[i]);
        controls.Add(to);
        CreateCurve(controls);
        points.Add(to);
        PoolListCopyable<float3>.Recycle(ref controls!);
    }

    /// <summary>Rounds each corner between the middles of its two sides.</summary>
    void CreateCurve(ListCopyable<float3> controls)
    {
        for (int i = 0; i + 2 < controls.Count; i++)
        {
            var corner = controls[i + 1];
            var (start, end) = ((controls[i] + corner) * 0.5f, (corner + controls[i + 2]) * 0.5f);
            // Only the last curve includes its end point: the other ones end where the next one begins.
            float last = i + 3 == controls.Count ? Math.Max(1, smoothPoints - 1) : smoothPoints;
            for (int j = 0; j < smoothPoints; j++)
            {
                float t = j / last,
                    rest = 1f - t;
                points.Add(start * (rest * rest) + corner * (2f * t * rest) + end * (t * t));
            }
        }
    }
}
