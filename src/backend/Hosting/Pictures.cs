using Backend.Configuration;
using Microsoft.AspNetCore.Http.HttpResults;

namespace Backend.Hosting;

/// <summary>The pictures of news and signs, which lie beside the authored files.</summary>
internal sealed class Pictures(LocalBackendOptions options)
{
    static readonly Dictionary<string, string> types = new() { [".png"] = "image/png", [".gif"] = "image/gif" };

    public void Map(IEndpointRouteBuilder routes) =>
        routes.MapGet($"{ContentPictures.Address}{{name}}", Results<PhysicalFileHttpResult, NotFound> (string name) => Find(name));

    Results<PhysicalFileHttpResult, NotFound> Find(string name)
    {
        // Nothing outside of the folder.
        string file = Path.GetFullPath(Path.Combine(options.ContentFolder, ContentPictures.Folder, Path.GetFileName(name)));
        return types.TryGetValue(Path.GetExtension(file), out string? type) && File.Exists(file)
            ? TypedResults.PhysicalFile(file, type)
            : TypedResults.NotFound();
    }
}
