namespace Loam.ECS;

public static class WorldMarkersExtension
{
    /// <summary>False if it replaces a marker of the same type.</summary>
    public static bool AddMarker<T>(this World world, in T markerData)
        where T : unmanaged, IMarker => StorageOf(world).Add(ref world.GetNoStateData().allocator, in markerData);

    /// <summary>Reads the marker without removing it. False with an empty value if there is none.</summary>
    public static bool GetMarker<T>(this World world, out T marker)
        where T : unmanaged, IMarker => StorageOf(world).Get(ref world.GetNoStateData().allocator, out marker);

    internal static void Initialize() =>
        WorldStaticCallbacks.onWorldStep += static (world, step) =>
        {
            if (step == WorldCallbackStep.UpdateVisualPreStageEnd)
                StorageOf(world).RemoveMarkers(ref world.GetNoStateData().allocator);
        };

    static ref MarkersStorage StorageOf(World world)
    {
        var data = world.GetNoStateData();
        return ref data.pluginsStorage.GetOrCreate<MarkersStorage>(ref data.allocator);
    }
}
