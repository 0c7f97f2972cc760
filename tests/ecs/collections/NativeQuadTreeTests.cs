using CsCheck;
using Hollin;
using Xunit;

namespace Loam.ECS.Tests;

public sealed class NativeQuadTreeTests
{
    static readonly AABB2D map = new(new float2(3f, -2f), new float2(8f, 5f));

    // Often includes corners and edges, where elements get lost.
    static readonly Gen<float2> position = Gen.Select(
        Gen.Frequency((3, Gen.Float[-5f, 11f]), (1, Gen.Int[0, 2].Select(i => new[] { -5f, 11f, 3f }[i]))),
        Gen.Frequency((3, Gen.Float[-7f, 3f]), (1, Gen.Int[0, 2].Select(i => new[] { -7f, 3f, -2f }[i]))),
        Gen.Bool,
        (x, y, isOnGrid) => isOnGrid ? new float2(MathF.Round(x), MathF.Round(y)) : new float2(x, y)
    );

    [Theory]
    [InlineData(1, 1)]
    [InlineData(4, 16)]
    [InlineData(8, 2)]
    public void QueriesFindWhatASearchThroughAllElementsFinds(int maxDepth, short maxLeafElements) =>
        Gen.Select(position.Array[0, 300], position, Gen.OneOf(Gen.Float[0.01f, 6f], Gen.Int[1, 6].Select(static i => (float)i)))
            .Sample(
                (positions, center, radius) =>
                {
                    var elements = positions.Select((pos, i) => new QuadElement<int> { pos = pos, element = i }).ToArray();
                    using var tree = new NativeQuadTree<int>(map, NativeKind.Persistent, maxDepth, maxLeafElements);
                    using var results = new NativeList<QuadElement<int>>(4);
                    tree.ClearAndBulkInsert(elements);

                    var box = new AABB2D(center, new float2(radius));
                    tree.RangeRadiusQuery(box, radius, results);
                    Assert.Equal(Found(elements, e => math.distancesq(e.pos, center) <= radius * radius), Found(results.AsSpan().ToArray(), static _ => true));

                    tree.RangeQuery(map, results);
                    Assert.Equal(elements.Length, results.Length);
                },
                iter: 200,
                threads: 1
            );

    static int[] Found(QuadElement<int>[] elements, Func<QuadElement<int>, bool> matches) => [.. elements.Where(matches).Select(e => e.element).Order()];
}
