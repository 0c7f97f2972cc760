namespace Hollin.Navigation;

public sealed partial class NavMeshQuery
{
    // From a point on the polygon, all of its portals are completely visible.
    void Leave(int polygon, in Root root)
    {
        var tile = mesh!.TileOf(polygon);
        int at = polygon & NavMeshData.PolygonMask;
        for (int i = tile.firstPortal[at]; i < tile.firstPortal[at + 1]; i++)
            if ((areaMask >> tile.portals[i].area & 1) != 0)
                Add(root, new Stretch(tile.portals[i]), tile.portals[i].target, polygon, parent: -1);
        if (mesh.currentLinks.Length > 0)
            FollowLinks(polygon, root, seen: null, parent: -1);
    }

    // Goes through the stretch into its polygon, and on to the next portals. Visible ones keep the last corner; those hidden behind an end of the stretch are
    // reached by turning there.
    void Enter(int index)
    {
        var node = nodes[index];
        var right = new Ray(node, isLeft: false);
        var left = new Ray(node, isLeft: true);
        var tile = mesh!.TileOf(node.polygon);
        int at = node.polygon & NavMeshData.PolygonMask;
        for (int i = tile.firstPortal[at]; i < tile.firstPortal[at + 1]; i++)
        {
            ref var portal = ref tile.portals[i];
            if ((areaMask >> portal.area & 1) == 0 || WasJustVisited(node, portal.target))
                continue;
            var stretch = new Stretch(portal);
            if (Narrow(ref stretch, ref right, node, index, portal) && Narrow(ref stretch, ref left, node, index, portal))
                Add(node.root, stretch, portal.target, node.polygon, index);
        }
        if (mesh.currentLinks.Length > 0)
            FollowLinks(node.polygon, node.root, node.seen, index);
    }

    // A shortest path never enters a convex polygon twice. Without this check, a ray could circle forever around a rounded point where polygons meet.
    static bool WasJustVisited(in Node node, int target) =>
        target == node.cameFrom || target == node.before || target == node.before2 || target == node.before3;

    // Reduces the stretch to its visible part; the rest is reached by turning. Returns false if nothing is left.
    bool Narrow(ref Stretch stretch, ref Ray ray, in Node node, int index, in Navigation.Portal portal)
    {
        var look = ray.ClassifyPortal(portal);
        if (look.sight is Sight.Clear or Sight.Behind)
            return look.sight == Sight.Clear;
        var hidden = stretch;
        if (look.sight == Sight.Partial)
        {
            double x = portal.ax + look.share * (portal.bx - portal.ax),
                z = portal.az + look.share * (portal.bz - portal.az);
            ref var rightPart = ref ray.isLeft ? ref stretch : ref hidden;
            ref var leftPart = ref ray.isLeft ? ref hidden : ref stretch;
            (rightPart.leftX, rightPart.leftZ, rightPart.corners) = (x, z, rightPart.corners & CornerAtRight);
            (leftPart.rightX, leftPart.rightZ, leftPart.corners) = (x, z, leftPart.corners & CornerAtLeft);
        }
        if (!ray.isCorner)
        {
            TurnWhereRayTouches(look.touchesA, look.touchesB, node, index, portal);
            return look.sight == Sight.Partial;
        }
        if (!ray.isTurned)
            (ray.isTurned, ray.turn) = (true, TurnAt(ray.endX, ray.endZ, node.root, node.cameFrom, node.polygon, ray.isLeft));
        if (ray.turn.number >= 0)
            Add(ray.turn, hidden, portal.target, node.polygon, index);
        return look.sight == Sight.Partial;
    }

    // A hidden portal can start at a corner that the outermost ray just touches, for example at the end of a wall along which the path goes.
    void TurnWhereRayTouches(bool touchesA, bool touchesB, in Node node, int index, in Navigation.Portal portal)
    {
        bool atA = touchesA && (portal.corners & CornerAtRight) != 0;
        if (!atA && !(touchesB && (portal.corners & CornerAtLeft) != 0))
            return;
        var (x, z) = atA ? (portal.ax, portal.az) : (portal.bx, portal.bz);
        var turn = TurnAt(x, z, node.root, node.polygon, portal.target, isLeft: atA);
        if (turn.number >= 0)
            Add(turn, new Stretch(portal), portal.target, node.polygon, index);
    }

    // The next corner of a path, without a number if a shorter path leads there. A corner on a straight line of corners can be reached from both of its
    // sides, and so can the next one, and so on. Only the first turn at a corner between the same two polygons is continued, or the number of paths would
    // double at each corner.
    Root TurnAt(double x, double z, in Root last, int from, int polygon, bool isLeft)
    {
        double length = last.length + Length(x - last.x, z - last.z);
        int number = roots.Reach(KeyOf(x, z), length, RootTable.Slack);
        if (number >= 0)
        {
            ulong way = (ulong)(uint)from << 32 | (uint)polygon,
                corner = (ulong)(number * 2 + (isLeft ? 1 : 0));
            ulong turn = way * 0xbf58476d1ce4e5b9 ^ corner * 0x94d049bb133111eb;
            if (turns.Reach(turn, length, -RootTable.Slack) < 0)
                number = -1;
        }
        return new Root
        {
            x = x,
            z = z,
            length = length,
            number = number,
        };
    }

    // Corners have integer coordinates.
    static ulong KeyOf(double x, double z) => (ulong)(uint)(int)Math.Floor(x + 0.5) << 32 | (uint)(int)Math.Floor(z + 0.5);

    void Add(in Root root, in Stretch seen, int polygon, int cameFrom, int parent)
    {
        if (nodeCount == nodes.Length)
            Array.Resize(ref nodes, nodeCount * 2);
        int index = nodeCount++;
        ref var node = ref nodes[index];
        node.root = root;
        node.seen = seen;
        node.polygon = polygon;
        node.cameFrom = cameFrom;
        node.parent = parent;
        (node.before, node.before2, node.before3) = parent < 0 ? (-1, -1, -1) : (nodes[parent].cameFrom, nodes[parent].before, nodes[parent].before2);
        double rest = Estimate(root, seen, isLast: polygon == goal);
        queue.Add(polygon == goal ? root.length + rest : root.length + rest * HeuristicWeight, index);
        double middleX = (seen.rightX + seen.leftX) * 0.5 - goalX,
            middleZ = (seen.rightZ + seen.leftZ) * 0.5 - goalZ;
        double distance = middleX * middleX + middleZ * middleZ;
        if (distance < nearestDistance)
            (nearestDistance, nearestNode) = (distance, index);
    }

    // Length of the shortest path from the root through the stretch to the goal, if there were no other obstacles.
    double Estimate(in Root root, in Stretch seen, bool isLast)
    {
        double toX = goalX,
            toZ = goalZ;
        double alongX = seen.leftX - seen.rightX,
            alongZ = seen.leftZ - seen.rightZ;
        double side = alongX * (toZ - seen.rightZ) - alongZ * (toX - seen.rightX);
        if (side > 0 && !isLast)
        {
            // The goal is on this side of the portal. The path through the portal and back has the same length as the one to the goal's mirror image.
            double fold = 2 * side / (alongX * alongX + alongZ * alongZ);
            toX += fold * alongZ;
            toZ -= fold * alongX;
        }
        return PathLengthThrough(root, seen, toX, toZ);
    }

    // Straight, or with a turn at one end of the stretch.
    static double PathLengthThrough(in Root root, in Stretch seen, double toX, double toZ)
    {
        toX -= root.x;
        toZ -= root.z;
        double rightX = seen.rightX - root.x,
            rightZ = seen.rightZ - root.z,
            leftX = seen.leftX - root.x,
            leftZ = seen.leftZ - root.z;
        if (rightX * toZ - rightZ * toX < 0)
            return Length(rightX, rightZ) + Length(toX - rightX, toZ - rightZ);
        if (leftX * toZ - leftZ * toX > 0)
            return Length(leftX, leftZ) + Length(toX - leftX, toZ - leftZ);
        return Length(toX, toZ);
    }

    static double Length(double x, double z) => Math.Sqrt(x * x + z * z);

    // The far end of a link is the next corner. Its polygon is entered through this single point.
    void FollowLinks(int polygon, in Root root, Stretch? seen, int parent)
    {
        var links = mesh!.currentLinks;
        for (int i = 0; i < links.Length; i++)
        {
            ref readonly var link = ref links[i];
            if (link.fromPolygon != polygon || (areaMask >> link.area & 1) == 0)
                continue;
            double distance = seen is { } stretch ? PathLengthThrough(root, stretch, link.fromX, link.fromZ) : Length(link.fromX - root.x, link.fromZ - root.z);
            double length = root.length + distance + link.length;
            int number = roots.Reach(KeyOf(link.toX, link.toZ), length, RootTable.Slack);
            if (number >= 0)
                Add(
                    new Root
                    {
                        x = link.toX,
                        z = link.toZ,
                        length = length,
                        number = number,
                    },
                    new Stretch
                    {
                        rightX = link.toX,
                        rightZ = link.toZ,
                        leftX = link.toX,
                        leftZ = link.toZ,
                    },
                    link.toPolygon,
                    NavMeshData.LinkTile << NavMeshData.TileShift | i,
                    parent
                );
        }
    }
}
