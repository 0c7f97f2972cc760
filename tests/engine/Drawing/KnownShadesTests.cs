using System.Runtime.InteropServices;
using Hollin.Modelling;

namespace Hollin.Tests;

public sealed class KnownShadesTests
{
    const string file = "shades";

    [Fact]
    public void ModelsTakeTheirShadesFromTheLastStartAndDoWithoutDamagedOnes()
    {
        var data = new DataFolder();
        var first = BuildSail();
        KnownShades.Store(data);
        var kept = data.Read(file)!;

        // The only model with three corners.
        int sail = 0;
        while (LengthAt(sail) != 3)
            sail += 12 + LengthAt(sail);
        kept.AsSpan(sail + 12, 3).Fill(7);
        data.Write(file, kept);
        KnownShades.Load(data);
        Assert.All(BuildSail().vertices, static vertex => Assert.Equal(7, vertex.openness));

        kept.AsSpan(sail + 12, 3).Fill(first.vertices[0].openness);
        data.Write(file, kept.AsSpan(0, sail + 14));
        KnownShades.Load(data);
        Assert.Equal(3, BuildSail().vertices.Length);

        int LengthAt(int entry) => MemoryMarshal.Read<int>(kept.AsSpan(entry + 8));
    }

    static ModelMesh BuildSail()
    {
        var mesh = new MeshBuilder();
        mesh.Add(new float3(0.3f, 1f, 0f), new float3(0f, 3f, 0f), new float3(1f, 1f, 0.2f));
        return mesh.Build();
    }
}
