namespace Hollin.Navigation;

/// <summary>Identifies a mesh in a <see cref="NavMeshWorld"/>.</summary>
public readonly record struct NavMeshHandle(int slot, int generation);

/// <summary>
/// The meshes of one battle. Updates of a mesh are visible immediately. Several threads can search, each with its own <see cref="NavMeshQuery"/>, as long
/// as no mesh is added, removed or updated.
/// </summary>
public sealed class NavMeshWorld
{
    NavMeshData?[] meshes = new NavMeshData?[4];
    int[] generations = new int[4];

    internal ReadOnlySpan<NavMeshData?> all => meshes;

    public NavMeshHandle Add(NavMeshData data)
    {
        int slot = Array.IndexOf(meshes, null);
        if (slot < 0)
        {
            slot = meshes.Length;
            Array.Resize(ref meshes, slot * 2);
            Array.Resize(ref generations, slot * 2);
        }
        meshes[slot] = data;
        return new NavMeshHandle(slot, ++generations[slot]);
    }

    public bool IsValid(NavMeshHandle handle) =>
        (uint)handle.slot < (uint)meshes.Length && handle.generation > 0 && generations[handle.slot] == handle.generation && meshes[handle.slot] is not null;

    /// <summary>False if the mesh was already removed.</summary>
    public bool Remove(NavMeshHandle handle)
    {
        if (!IsValid(handle))
            return false;
        meshes[handle.slot] = null;
        return true;
    }

    public void RemoveAll() => Array.Clear(meshes);

    /// <summary>Appends the triangles of all meshes, see <see cref="NavMeshData.Triangulate"/>.</summary>
    public void Triangulate(List<float3> vertices, List<int> indices, List<int> areas)
    {
        foreach (var mesh in meshes)
            mesh?.Triangulate(vertices, indices, areas);
    }
}
