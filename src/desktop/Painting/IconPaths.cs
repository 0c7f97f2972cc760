using Material.Icons;
using SkiaSharp;

namespace Hollin.Desktop;

/// <summary>Outlines of the icons, on a square of 24 by 24.</summary>
static class IconPaths
{
    public const float Size = 24;

    static readonly Dictionary<string, SKPath?> paths = new(StringComparer.Ordinal);

    public static SKPath? Find(string name)
    {
        if (paths.TryGetValue(name, out var path))
            return path;
        if (Enum.TryParse<MaterialIconKind>(name, out var kind) && Enum.IsDefined(kind))
            path = SKPath.ParseSvgPathData(MaterialIconDataProvider.GetData(kind));
        else
            Log.Warning($"There is no icon \"{name}\".");
        return paths[name] = path;
    }
}
