namespace Hollin.Navigation;

// PERF: the same cuts for upright rectangles on flat ground, which are typical for battles: a crowded tile takes 15 us instead of 95.
sealed partial class TileBuilder
{
    struct Rectangle
    {
        public int minX,
            minZ,
            maxX,
            maxZ;

        /// <summary>The cuts that created its sides, as in <see cref="Vertex.cut"/>.</summary>
        public int left,
            right,
            bottom,
            top;
    }

    Rectangle[] rectangles = new Rectangle[64];
    int rectangleCount;

    void CutOutRectangles(OutlineSet outlines, ReadOnlySpan<int> picked)
    {
        var ground = pieces[0];
        pieceCount = vertexCount = 0;
        rectangles[0] = new Rectangle
        {
            minX = minX,
            minZ = minZ,
            maxX = maxX,
            maxZ = maxZ,
            left = -1,
            right = -2,
            bottom = -3,
            top = -4,
        };
        rectangleCount = 1;
        foreach (int i in picked)
            if (outlines.items[i].isObstacle)
                CutOut(outlines.items[i]);
            else
                Paint(ref ground, outlines, i);
        if (ground.area == Nothing)
            return;
        for (int i = 0; i < rectangleCount; i++)
            AddPiece(ground, rectangles[i]);
    }

    void CutOut(in Outline hole)
    {
        // Backwards, because rectangles that are added at the end lie outside of the hole.
        for (int i = rectangleCount - 1; i >= 0; i--)
        {
            var piece = rectangles[i];
            if (hole.minX >= piece.maxX || hole.maxX <= piece.minX || hole.minZ >= piece.maxZ || hole.maxZ <= piece.minZ)
                continue;
            rectangles[i] = rectangles[--rectangleCount];
            if (isWide)
            {
                CutAcross(ref piece, hole);
                CutAlong(ref piece, hole);
            }
            else
            {
                CutAlong(ref piece, hole);
                CutAcross(ref piece, hole);
            }
        }
    }

    // Cuts off the parts below and above the hole.
    void CutAcross(ref Rectangle piece, in Outline hole)
    {
        if (hole.minZ > piece.minZ)
        {
            int cut = AddCut(alongX: true);
            AddRectangle(piece with { maxZ = hole.minZ, top = cut });
            (piece.minZ, piece.bottom) = (hole.minZ, cut + 1);
        }
        if (hole.maxZ < piece.maxZ)
        {
            int cut = AddCut(alongX: true);
            AddRectangle(piece with { minZ = hole.maxZ, bottom = cut });
            (piece.maxZ, piece.top) = (hole.maxZ, cut + 1);
        }
    }

    void CutAlong(ref Rectangle piece, in Outline hole)
    {
        if (hole.minX > piece.minX)
        {
            int cut = AddCut(alongX: false);
            AddRectangle(piece with { maxX = hole.minX, right = cut });
            (piece.minX, piece.left) = (hole.minX, cut + 1);
        }
        if (hole.maxX < piece.maxX)
        {
            int cut = AddCut(alongX: false);
            AddRectangle(piece with { minX = hole.maxX, left = cut });
            (piece.maxX, piece.right) = (hole.maxX, cut + 1);
        }
    }

    void AddRectangle(in Rectangle rectangle)
    {
        if (rectangleCount == rectangles.Length)
            Array.Resize(ref rectangles, rectangleCount * 2);
        rectangles[rectangleCount++] = rectangle;
    }

    void AddPiece(in Piece ground, in Rectangle r)
    {
        if (vertexCount + 4 > vertices.Length)
            Array.Resize(ref vertices, vertices.Length * 2);
        if (pieceCount == pieces.Length)
            Array.Resize(ref pieces, pieceCount * 2);
        pieces[pieceCount++] = ground with { first = vertexCount, count = 4, minX = r.minX, minZ = r.minZ, maxX = r.maxX, maxZ = r.maxZ };
        vertices[vertexCount++] = new Vertex
        {
            x = r.minX,
            z = r.minZ,
            cut = r.bottom,
        };
        vertices[vertexCount++] = new Vertex
        {
            x = r.maxX,
            z = r.minZ,
            cut = r.right,
        };
        vertices[vertexCount++] = new Vertex
        {
            x = r.maxX,
            z = r.maxZ,
            cut = r.top,
        };
        vertices[vertexCount++] = new Vertex
        {
            x = r.minX,
            z = r.maxZ,
            cut = r.left,
        };
    }
}
