namespace Hollin.Navigation;

public sealed partial class NavMeshQuery
{
    const int CornerAtRight = Navigation.Portal.CornerAtA,
        CornerAtLeft = Navigation.Portal.CornerAtB;

    // Rays that pass a corner at a smaller distance, in steps, count as touching it.
    const double Touch = 0.05;

    /// <summary>The last corner of a path, or its start, with the length of the path up to there.</summary>
    struct Root
    {
        public double x,
            z,
            length;

        /// <summary>Index in the table of roots; -1 for the start.</summary>
        public int number;
    }

    /// <summary>A part of a portal. Its ends are named as seen when walking through, and marked if a path can turn there.</summary>
    struct Stretch
    {
        public double rightX,
            rightZ,
            leftX,
            leftZ;
        public int corners;

        public Stretch(in Navigation.Portal portal)
        {
            rightX = portal.ax;
            rightZ = portal.az;
            leftX = portal.bx;
            leftZ = portal.bz;
            corners = portal.corners;
        }
    }

    /// <summary>The part of a portal that is visible from a root.</summary>
    struct Node
    {
        public Root root;
        public Stretch seen;
        public int polygon,
            cameFrom,
            parent;

        /// <summary>The polygons before <see cref="cameFrom"/>.</summary>
        public int before,
            before2,
            before3;
    }

    enum Sight
    {
        Clear,

        /// <summary>The ray crosses the portal, at this share of the way from a to b.</summary>
        Partial,
        Hidden,

        /// <summary>The portal lies on the ray, but closer than the stretch, so it leads back.</summary>
        Behind,
    }

    /// <summary>
    /// One of the two outermost lines of sight through a node's stretch. Everything beyond it is reached by turning at the end of the stretch.
    /// </summary>
    struct Ray
    {
        public readonly bool isLeft,
            isCorner;
        public readonly double endX,
            endZ;
        readonly double rootX,
            rootZ,
            x,
            z,
            reach;

        /// <summary>The end of the stretch as the next corner of the path. Created when it is first needed.</summary>
        public Root turn;
        public bool isTurned;

        public Ray(in Node node, bool isLeft)
        {
            this.isLeft = isLeft;
            isCorner = (node.seen.corners & (isLeft ? CornerAtLeft : CornerAtRight)) != 0;
            (endX, endZ) = isLeft ? (node.seen.leftX, node.seen.leftZ) : (node.seen.rightX, node.seen.rightZ);
            (rootX, rootZ) = (node.root.x, node.root.z);
            (x, z) = (endX - rootX, endZ - rootZ);
            reach = Math.Abs(x) + Math.Abs(z);
        }

        public readonly (Sight sight, double share, bool touchesA, bool touchesB) ClassifyPortal(in Navigation.Portal portal)
        {
            if (reach <= Touch)
                return default;
            double ax = portal.ax - rootX,
                az = portal.az - rootZ,
                bx = portal.bx - rootX,
                bz = portal.bz - rootZ;
            // Negative if hidden.
            double a = x * az - z * ax,
                b = x * bz - z * bx,
                near = Touch * reach;
            if (isLeft)
                (a, b) = (-a, -b);
            if (a > near && b > near)
                return default;
            bool aIsBeyond = Math.Abs(ax) + Math.Abs(az) + Touch >= reach,
                bIsBeyond = Math.Abs(bx) + Math.Abs(bz) + Touch >= reach;
            if (a >= -near && b >= -near)
                return a <= near && b <= near && !aIsBeyond && !bIsBeyond ? (Sight.Behind, 0, false, false) : default;
            if (a <= near && b <= near)
                return (Sight.Hidden, 1, a >= -near && aIsBeyond, b >= -near && bIsBeyond);
            return (Sight.Partial, a / (a - b), false, false);
        }
    }
}
