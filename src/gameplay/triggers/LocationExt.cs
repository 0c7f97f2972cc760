namespace Orrery.Gameplay;

/// <summary>Locations on the ground. The x and y of a rectangle are the world's x and z.</summary>
public static class LocationExt
{
    public const string WHOLE_MAP_NAME = "Anywhere";

    public static Rect GetLocationRect(MapData.Location location, float3 offset) =>
        new(offset.x + location.position.x - location.size.x, offset.z + location.position.z - location.size.z, 2f * location.size.x, 2f * location.size.z);

    /// <param name="checkLocation">False for the whole map, which is also used for an unknown id.</param>
    public static Rect GetLocationRect(ulong locationId, in ConditionContext context, out bool checkLocation)
    {
        checkLocation = false;
        if (locationId == 0)
            return default;
        float3 offset = default;
        MapData.Location? found = null;
        if (context.dependencyId != 0 && context.mapData.dependencies is { } packages)
        {
            found = Find(packages.GetLocations(context.dependencyId), locationId);
            if (found != null)
                offset = context.cellToCorner(packages.GetOffset(context.dependencyId));
        }
        found ??= Find(context.mapData.locations, locationId);
        if (found == null)
            return default;
        checkLocation = true;
        return GetLocationRect(found, offset);
    }

    public static string GetLocationName(MapData mapData, ulong locationId) => Find(mapData.locations, locationId)?.name ?? WHOLE_MAP_NAME;

    /// <summary>The left and lower edges belong to the rectangle, but the right and upper ones don't.</summary>
    public static bool IsInside(in Rect rect, in float3 position) =>
        rect.x <= position.x && position.x < rect.x + rect.width && rect.y <= position.z && position.z < rect.y + rect.height;

    /// <summary>Also works for rectangles that were drawn from right to left or downwards.</summary>
    public static bool IsInsideDrawn(in Rect rect, in float3 position) =>
        IsBetween(rect.x, rect.width, position.x) && IsBetween(rect.y, rect.height, position.z);

    public static float3 GetCenter(in Rect rect) => new(rect.x + rect.width * 0.5f, 0f, rect.y + rect.height * 0.5f);

    /// <summary>Takes two random numbers, first for x and then for z.</summary>
    public static float3 DrawPoint(in Rect rect)
    {
        float x = Worlds.current.GetRandomRange(rect.x, rect.x + rect.width);
        return new float3(x, 0f, Worlds.current.GetRandomRange(rect.y, rect.y + rect.height));
    }

    static bool IsBetween(float from, float length, float value) =>
        length >= 0f ? from <= value && value < from + length : from + length < value && value <= from;

    // Without a lambda, since this is called in each tick.
    static MapData.Location? Find(List<MapData.Location> locations, ulong id)
    {
        foreach (var location in locations)
            if (location.id == id)
                return location;
        return null;
    }
}
