using System.Runtime.InteropServices;
using Hollin.Modelling;

namespace Hollin.Tests;

public sealed class ResultCacheTests
{
    const string file = "kept-work";

    [Fact]
    public void ModelsReuseStoredShadesUnlessTheyAreDamaged()
    {
        var data = new DataFolder();
        var first = BuildSail();
        ResultCache.Store(data);
        var kept = data.Read(file)!;

        // The only entry of three bytes: a model with three corners.
        int sail = 0;
        while (LengthAt(sail) != 3)
            sail += 12 + LengthAt(sail);
        kept.AsSpan(sail + 12, 3).Fill(7);
        data.Write(file, kept);
        ResultCache.Load(data);
        Assert.All(BuildSail().vertices, static vertex => Assert.Equal(7, vertex.ambient));

        kept.AsSpan(sail + 12, 3).Fill(first.vertices[0].ambient);
        data.Write(file, kept.AsSpan(0, sail + 14));
        ResultCache.Load(data);
        Assert.Equal(3, BuildSail().vertices.Length);

        int LengthAt(int entry) => MemoryMarshal.Read<int>(kept.AsSpan(entry + 8));
    }

    [Fact]
    public void StoredWorkIsNotRepeated()
    {
        var data = new DataFolder();
        ResultCache.Get<ResultCacheTests>(2, static () => [1, 2]);
        ResultCache.Store(data);
        ResultCache.Load(data);
        Assert.Equal([1, 2], ResultCache.Get<ResultCacheTests>(2, static () => [3, 4]));
        Assert.Equal([3, 4, 5, 6], ResultCache.Get<ResultCacheTests>(3, static () => [3, 4, 5, 6]));
    }

    static ModelMesh BuildSail()
    {
        var mesh = new MeshBuilder();
        mesh.Add(new float3(0.3f, 1f, 0f), new float3(0f, 3f, 0f), new float3(1f, 1f, 0.2f));
        return mesh.Build();
    }
}
