namespace Hollin.Navigation;

// The search walks over stretches of portals, not over polygons: a node is the part of a portal that can be seen from
// the last corner of the path. Its cost is exact, so the way found is the shortest one up to the Haste factor, where a
// search from polygon centre to polygon centre can be a quarter too long.
public sealed partial class NavMeshQuery
{
    // Paths are at most 1 % longer than the shortest; in return the search hardly looks at ways round the other side.
    const double Haste = 1.01;
    const int Unknown = -2;
    const int NodesPerStep = 16;
    // More than the worst mazes need. Ends a search after some milliseconds, whatever the mesh is like.
    const int MaxNodes = 100_000;
    // Rays that pass a corner closer than this many steps reach it.
    const double Touch = 0.05;
    const int CornerAtRight = Navigation.Portal.CornerAtA, CornerAtLeft = Navigation.Portal.CornerAtB;

    struct Node
    {
        /// <summary>The last corner before the portal, or the start, and the length of the path up to there.</summary>
        public double rootX, rootZ, length;
        public double rightX, rightZ, leftX, leftZ;
        public int polygon, cameFrom, parent, root;
        /// <summary>The polygons before <see cref="cameFrom"/>.</summary>
        public int before, before2, before3;
        public int corners;
    }

    Node[] nodes = new Node[1024];
    int nodeCount;
    readonly SearchQueue queue = new();
    readonly RootTable roots = new(), turns = new();

    NavMeshData? mesh;
    int slot, areaMask, start, goal;
    double goalX, goalZ;
    float3 goalPosition;
    int arrival, nearestNode, corridorLength;
    double nearestDistance;
    NavMeshStatus status;

    /// <summary>
    /// Starts a search. When no way leads to the end, the search goes to the reachable point nearest to it, and the
    /// status gets <see cref="NavMeshStatus.PartialResult"/>.
    /// </summary>
    public NavMeshStatus Begin(NavMeshLocation from, NavMeshLocation to, int areaMask)
    {
        nodeCount = 0;
        arrival = nearestNode = -1;
        corridorLength = 0;
        nearestDistance = double.MaxValue;
        queue.Clear();
        roots.Clear();
        turns.Clear();
        mesh = MeshOf(from.polygon);
        if (mesh is null || from.polygon.slot != to.polygon.slot || !mesh.Has(from.polygon.index) || !mesh.Has(to.polygon.index))
            return status = NavMeshStatus.Failure;
        (slot, this.areaMask) = (from.polygon.slot, areaMask);
        (start, goal, goalPosition) = (from.polygon.index, to.polygon.index, to.position);
        status = NavMeshStatus.InProgress;

        var regions = mesh.RegionsFor(areaMask);
        int region = mesh.RegionOf(regions, start);
        if (region != mesh.RegionOf(regions, goal))
        {
            status |= NavMeshStatus.PartialResult;
            if (!mesh.Nearest(to.position, new float3(float.MaxValue), areaMask, regions, region, out goalPosition, out goal))
                (goal, goalPosition) = (start, from.position);
        }
        goalX = (double)goalPosition.x * Grid.Scale;
        goalZ = (double)goalPosition.z * Grid.Scale;
        if (start == goal)
            return status = status & ~NavMeshStatus.InProgress | NavMeshStatus.Success;
        Leave(start, (double)from.position.x * Grid.Scale, (double)from.position.z * Grid.Scale, 0, -1, -1);
        return status;
    }

    /// <summary>Goes on for at most <paramref name="steps"/> steps; <paramref name="done"/> tells how many were taken. A step looks at up to 16 stretches of portals.</summary>
    public NavMeshStatus Advance(int steps, out int done)
    {
        done = 0;
        while (done < steps && (status & NavMeshStatus.InProgress) != 0)
        {
            done++;
            for (int i = 0; i < NodesPerStep; i++)
                if (nodeCount > MaxNodes || !Step())
                {
                    status = status & ~NavMeshStatus.InProgress | NavMeshStatus.Success;
                    break;
                }
        }
        return status;
    }

    /// <summary>Ends the search; one that has not arrived gives the way to the nearest place it came to, as a partial result.</summary>
    /// <param name="count">Length of the corridor.</param>
    public NavMeshStatus End(out int count)
    {
        count = corridorLength = 0;
        if (mesh is null || (status & NavMeshStatus.Failure) != 0)
            return status;
        status = status & ~NavMeshStatus.InProgress | NavMeshStatus.Success;
        endPosition = goalPosition;
        if (arrival < 0 && start != goal)
        {
            status |= NavMeshStatus.PartialResult;
            arrival = nearestNode;
            endPosition = mesh.ClampTo(arrival < 0 ? start : nodes[arrival].polygon, goalPosition);
        }
        count = 1;
        for (int node = arrival; node >= 0; node = nodes[node].parent)
            count += IsLink(nodes[node].cameFrom) ? 2 : 1;
        corridorLength = count;
        return status;
    }

    /// <summary>Where the corridor ends: the end that was asked for, or on a partial result the nearest reachable point to it.</summary>
    public float3 endPosition { get; private set; }

    /// <summary>After <see cref="End"/>: writes the polygons from start to end, as far as they fit, and returns how many were written.</summary>
    public int Corridor(Span<NavMeshPolygon> polygons)
    {
        int at = corridorLength;
        for (int node = arrival; at > 1; node = nodes[node].parent)
        {
            Write(polygons, --at, nodes[node].polygon);
            if (IsLink(nodes[node].cameFrom))
                Write(polygons, --at, nodes[node].cameFrom);
        }
        if (at > 0)
            Write(polygons, 0, start);
        return Math.Min(corridorLength, polygons.Length);
    }

    static bool IsLink(int polygon) => polygon >> NavMeshData.TileShift == NavMeshData.LinkTile;

    void Write(Span<NavMeshPolygon> polygons, int at, int polygon)
    {
        if (at < polygons.Length)
            polygons[at] = new NavMeshPolygon(slot, polygon);
    }

    // False when the search is over.
    bool Step()
    {
        int index = queue.Take();
        if (index < 0)
            return false;
        ref var node = ref nodes[index];
        if (node.polygon == goal)
        {
            arrival = index;
            return false;
        }
        if (node.root < 0 || roots.IsShortest(node.root, node.length))
            Enter(index);
        return true;
    }

    // From a point on the polygon every portal is in full view.
    void Leave(int polygon, double x, double z, double length, int cameFrom, int parent)
    {
        var tile = mesh!.TileOf(polygon);
        int at = polygon & NavMeshData.PolygonMask;
        for (int i = tile.firstPortal[at]; i < tile.firstPortal[at + 1]; i++)
        {
            ref var portal = ref tile.portals[i];
            if ((areaMask >> portal.area & 1) != 0)
                Add(x, z, length, -1, portal.ax, portal.az, portal.bx, portal.bz, portal.corners, portal.target, polygon, parent);
        }
        if (mesh.currentLinks.Length > 0)
            FollowLinks(polygon, x, z, length, parent);
    }

    // Through the stretch into its polygon and on to the next portals: those in view keep the last corner, those hidden
    // behind an end of the stretch are reached by turning there.
    void Enter(int index)
    {
        var node = nodes[index];
        var tile = mesh!.TileOf(node.polygon);
        int at = node.polygon & NavMeshData.PolygonMask;
        double rightX = node.rightX - node.rootX, rightZ = node.rightZ - node.rootZ;
        double leftX = node.leftX - node.rootX, leftZ = node.leftZ - node.rootZ;
        double rightReach = Math.Abs(rightX) + Math.Abs(rightZ), leftReach = Math.Abs(leftX) + Math.Abs(leftZ);
        // The paths that turn at the right and at the left end; made when first needed.
        int rightRoot = Unknown, leftRoot = Unknown;
        double rightLength = 0, leftLength = 0;

        for (int i = tile.firstPortal[at]; i < tile.firstPortal[at + 1]; i++)
        {
            ref var portal = ref tile.portals[i];
            if (portal.target == node.cameFrom || (areaMask >> portal.area & 1) == 0)
                continue;
            // No shortest path enters a convex polygon twice. Where polygons meet in a rounded point, a ray could circle around it for ever.
            if (portal.target == node.before || portal.target == node.before2 || portal.target == node.before3)
                continue;
            double ax = portal.ax - node.rootX, az = portal.az - node.rootZ, bx = portal.bx - node.rootX, bz = portal.bz - node.rootZ;
            double aReach = Math.Abs(ax) + Math.Abs(az), bReach = Math.Abs(bx) + Math.Abs(bz);
            var right = Look(rightX * az - rightZ * ax, rightX * bz - rightZ * bx, rightReach, aReach, bReach);
            var left = Look(leftZ * ax - leftX * az, leftZ * bx - leftX * bz, leftReach, aReach, bReach);
            if (right.sight == Sight.Behind || left.sight == Sight.Behind)
                continue;

            double fromX = portal.ax, fromZ = portal.az, toX = portal.bx, toZ = portal.bz;
            int corners = portal.corners;
            if (right.sight != Sight.Clear)
            {
                double cutX = portal.ax + right.share * (portal.bx - portal.ax), cutZ = portal.az + right.share * (portal.bz - portal.az);
                if ((node.corners & CornerAtRight) == 0)
                    TurnWhereRayTouches(right, index, portal);
                else if (Turn(ref rightRoot, ref rightLength, node, isLeft: false, rightX, rightZ))
                    Add(node.rightX, node.rightZ, rightLength, rightRoot, fromX, fromZ, cutX, cutZ, right.sight == Sight.Hidden ? corners : corners & CornerAtRight, portal.target, node.polygon, index);
                if (right.sight == Sight.Hidden)
                    continue;
                (fromX, fromZ, corners) = (cutX, cutZ, corners & CornerAtLeft);
            }
            if (left.sight != Sight.Clear)
            {
                double cutX = left.sight == Sight.Hidden ? fromX : portal.ax + left.share * (portal.bx - portal.ax);
                double cutZ = left.sight == Sight.Hidden ? fromZ : portal.az + left.share * (portal.bz - portal.az);
                if ((node.corners & CornerAtLeft) == 0)
                    TurnWhereRayTouches(left, index, portal);
                else if (Turn(ref leftRoot, ref leftLength, node, isLeft: true, leftX, leftZ))
                    Add(node.leftX, node.leftZ, leftLength, leftRoot, cutX, cutZ, toX, toZ, left.sight == Sight.Hidden ? corners : corners & CornerAtLeft, portal.target, node.polygon, index);
                if (left.sight == Sight.Hidden)
                    continue;
                (toX, toZ, corners) = (cutX, cutZ, corners & CornerAtRight);
            }
            Add(node.rootX, node.rootZ, node.length, node.root, fromX, fromZ, toX, toZ, corners, portal.target, node.polygon, index);
        }
        if (mesh.currentLinks.Length > 0)
            FollowLinksInView(index);
    }

    enum Sight
    {
        Clear,
        /// <summary>The ray cuts the portal, at the share of its way from a to b.</summary>
        Partial,
        Hidden,
        /// <summary>On the ray, but nearer than the stretch: a way back.</summary>
        Behind,
    }

    // A portal against one of the outermost rays; sides below 0 are hidden.
    static (Sight sight, double share, bool touchesA, bool touchesB) Look(double aSide, double bSide, double reach, double aReach, double bReach)
    {
        if (reach <= Touch)
            return default;
        double near = Touch * reach;
        if (aSide >= -near && bSide >= -near)
            return aSide <= near && bSide <= near && Math.Max(aReach, bReach) + Touch < reach ? (Sight.Behind, 0, false, false) : default;
        if (aSide <= near && bSide <= near)
            return (Sight.Hidden, 1, aSide >= -near && aReach + Touch >= reach, bSide >= -near && bReach + Touch >= reach);
        return (Sight.Partial, aSide / (aSide - bSide), false, false);
    }

    // Makes an end of the stretch the path's next corner, unless a shorter way leads there.
    bool Turn(ref int root, ref double length, in Node node, bool isLeft, double alongX, double alongZ)
    {
        if (root == Unknown)
        {
            length = node.length + Math.Sqrt(alongX * alongX + alongZ * alongZ);
            root = Reach(node.rootX + alongX, node.rootZ + alongZ, length, node.cameFrom, node.polygon, isLeft);
        }
        return root >= 0;
    }

    // A corner on a straight line of corners is reached from both of its sides, the next one too, and so on. Only the
    // first turn at a corner on the way from one polygon to another goes on, or their number would double at each.
    int Reach(double x, double z, double length, int from, int polygon, bool isLeft)
    {
        int root = roots.Reach(KeyOf(x, z), length, RootTable.Slack);
        if (root < 0)
            return -1;
        ulong turn = (ulong)(uint)from << 32 | (uint)polygon;
        turn = turn * 0xbf58476d1ce4e5b9 ^ (ulong)(root * 2 + (isLeft ? 1 : 0)) * 0x94d049bb133111eb;
        return turns.Reach(turn, length, -RootTable.Slack) >= 0 ? root : -1;
    }

    // Corners are whole steps.
    static ulong KeyOf(double x, double z) => (ulong)(uint)(int)Math.Floor(x + 0.5) << 32 | (uint)(int)Math.Floor(z + 0.5);

    // A hidden portal may begin at a corner that the outermost ray just reaches, as at the end of a wall that the path follows.
    void TurnWhereRayTouches((Sight, double, bool touchesA, bool touchesB) look, int index, in Navigation.Portal portal)
    {
        bool atA = look.touchesA && (portal.corners & CornerAtRight) != 0;
        if (!atA && !(look.touchesB && (portal.corners & CornerAtLeft) != 0))
            return;
        double x = atA ? portal.ax : portal.bx, z = atA ? portal.az : portal.bz;
        var node = nodes[index];
        double length = node.length + Length(x - node.rootX, z - node.rootZ);
        int root = Reach(x, z, length, node.polygon, portal.target, atA);
        if (root >= 0)
            Add(x, z, length, root, portal.ax, portal.az, portal.bx, portal.bz, portal.corners, portal.target, node.polygon, index);
    }

    void Add(double rootX, double rootZ, double length, int root, double rightX, double rightZ, double leftX, double leftZ, int corners, int polygon, int cameFrom, int parent)
    {
        if (nodeCount == nodes.Length)
            Array.Resize(ref nodes, nodeCount * 2);
        double rest = Estimate(rootX, rootZ, rightX, rightZ, leftX, leftZ, polygon == goal);
        int index = nodeCount++;
        ref var node = ref nodes[index];
        node.rootX = rootX;
        node.rootZ = rootZ;
        node.length = length;
        node.rightX = rightX;
        node.rightZ = rightZ;
        node.leftX = leftX;
        node.leftZ = leftZ;
        node.polygon = polygon;
        node.cameFrom = cameFrom;
        node.parent = parent;
        node.root = root;
        node.corners = corners;
        if (parent >= 0)
        {
            ref var last = ref nodes[parent];
            node.before = last.cameFrom;
            node.before2 = last.before;
            node.before3 = last.before2;
        }
        else
            node.before = node.before2 = node.before3 = -1;
        queue.Add(polygon == goal ? length + rest : length + rest * Haste, index);
        double middleX = (rightX + leftX) * 0.5 - goalX, middleZ = (rightZ + leftZ) * 0.5 - goalZ;
        double distance = middleX * middleX + middleZ * middleZ;
        if (distance < nearestDistance)
            (nearestDistance, nearestNode) = (distance, index);
    }

    // The shortest way from the root through the stretch to the goal if nothing else were in between.
    double Estimate(double rootX, double rootZ, double rightX, double rightZ, double leftX, double leftZ, bool isLast)
    {
        double toX = goalX, toZ = goalZ;
        double alongX = leftX - rightX, alongZ = leftZ - rightZ;
        double side = alongX * (toZ - rightZ) - alongZ * (toX - rightX);
        if (side > 0 && !isLast)
        {
            // The goal lies on this side of the portal: the way there and back is as long as that to its mirror image.
            double fold = 2 * side / (alongX * alongX + alongZ * alongZ);
            toX += fold * alongZ;
            toZ -= fold * alongX;
        }
        toX -= rootX;
        toZ -= rootZ;
        double rX = rightX - rootX, rZ = rightZ - rootZ, lX = leftX - rootX, lZ = leftZ - rootZ;
        if (rX * toZ - rZ * toX < 0)
            return Length(rX, rZ) + Length(toX - rX, toZ - rZ);
        if (lX * toZ - lZ * toX > 0)
            return Length(lX, lZ) + Length(toX - lX, toZ - lZ);
        return Length(toX, toZ);
    }

    static double Length(double x, double z) => Math.Sqrt(x * x + z * z);

    void FollowLinks(int polygon, double x, double z, double length, int parent)
    {
        var links = mesh!.currentLinks;
        for (int i = 0; i < links.Length; i++)
            if (links[i].fromPolygon == polygon && (areaMask >> links[i].area & 1) != 0)
                Follow(i, length + Length(links[i].fromX - x, links[i].fromZ - z), parent);
    }

    void FollowLinksInView(int index)
    {
        var node = nodes[index];
        var links = mesh!.currentLinks;
        for (int i = 0; i < links.Length; i++)
        {
            if (links[i].fromPolygon != node.polygon || (areaMask >> links[i].area & 1) == 0)
                continue;
            double toX = links[i].fromX - node.rootX, toZ = links[i].fromZ - node.rootZ;
            double rX = node.rightX - node.rootX, rZ = node.rightZ - node.rootZ, lX = node.leftX - node.rootX, lZ = node.leftZ - node.rootZ;
            double way = rX * toZ - rZ * toX < 0 ? Length(rX, rZ) + Length(toX - rX, toZ - rZ)
                : lX * toZ - lZ * toX > 0 ? Length(lX, lZ) + Length(toX - lX, toZ - lZ) : Length(toX, toZ);
            Follow(i, node.length + way, index);
        }
    }

    // The far end of the link is the next corner; its polygon is entered through that single point.
    void Follow(int link, double length, int parent)
    {
        ref readonly var found = ref mesh!.currentLinks[link];
        length += found.length;
        int root = roots.Reach(KeyOf(found.toX, found.toZ), length, RootTable.Slack);
        if (root >= 0)
            Add(found.toX, found.toZ, length, root, found.toX, found.toZ, found.toX, found.toZ, 0, found.toPolygon, NavMeshData.LinkTile << NavMeshData.TileShift | link, parent);
    }
}
