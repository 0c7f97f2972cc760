using System.Reflection;

namespace Hollin;

/// <summary>
/// The closed table of names that files may use in <c>"type"</c>, and the folders where configs of a type lie. What
/// isn't listed here cannot be made from a file.
/// </summary>
public sealed class AssetTypes
{
    readonly Dictionary<string, List<Type>> byName = new(StringComparer.Ordinal);
    readonly List<(string folder, Type type)> folders = [];
    readonly Dictionary<string, Type> files = new(StringComparer.Ordinal);

    /// <summary>The name defaults to the type's own. Two types may share one when no field could hold both.</summary>
    public void Add<T>(string? name = null) => Add(typeof(T), name);

    /// <inheritdoc cref="Add{T}(string?)"/>
    public void Add(Type type, string? name = null)
    {
        name ??= type.Name;
        if (!byName.TryGetValue(name, out var types))
            byName[name] = types = [];
        if (!types.Contains(type))
            types.Add(type);
    }

    /// <summary>Files in this folder hold a <typeparamref name="T"/>, and references to one may leave out the folder.</summary>
    public void AddFolder<T>(string folder)
        where T : class
    {
        if (!folders.Contains((folder, typeof(T))))
            folders.Add((folder, typeof(T)));
    }

    /// <summary>This one file holds a <typeparamref name="T"/>; says so to <see cref="Assets.CheckAll"/>.</summary>
    public void AddFile<T>(string path)
        where T : class => files[path] = typeof(T);

    /// <summary><see cref="AddFile"/> for the file of a <see cref="SingleConfig{T}"/>.</summary>
    public void AddSingle<T>()
        where T : SingleConfig<T> => AddFile<T>(PathOfSingle<T>());

    internal static string PathOfSingle<T>() => typeof(T).GetCustomAttribute<SingleConfigResourceAttribute>()?.path ?? $"configs/{typeof(T).Name}";

    /// <summary>The type of this name that fits where a <paramref name="family"/> is wanted, or null.</summary>
    public Type? Find(Type family, string name)
    {
        if (!byName.TryGetValue(name, out var types))
            return null;
        Type? found = null;
        foreach (var type in types)
        {
            if (!family.IsAssignableFrom(type))
                continue;
            if (found != null)
                throw new InvalidOperationException(
                    $"\"{name}\" means both {found} and {type} where a {family.Name} is wanted. Give one of them another name."
                );
            found = type;
        }
        return found;
    }

    /// <summary>All names that fit where a <paramref name="family"/> is wanted.</summary>
    public IEnumerable<string> NamesFor(Type family) => byName.Where(p => p.Value.Exists(family.IsAssignableFrom)).Select(p => p.Key);

    /// <summary>What is listed for single files: whoever asks for them finds nothing else.</summary>
    internal IEnumerable<KeyValuePair<string, Type>> SingleFiles => files;

    internal string? FolderOf(Type type)
    {
        foreach (var (folder, held) in folders)
            if (held == type)
                return folder;
        foreach (var (folder, held) in folders)
            if (held.IsAssignableFrom(type))
                return folder;
        return null;
    }

    /// <summary>What is listed for the file itself, else for the deepest folder.</summary>
    internal Type? TypeIn(string path)
    {
        if (files.TryGetValue(path, out var own))
            return own;
        Type? best = null;
        int length = -1;
        foreach (var (folder, held) in folders)
            if (folder.Length > length && path.StartsWith(folder, StringComparison.Ordinal) && path.Length > folder.Length && path[folder.Length] == '/')
                (best, length) = (held, folder.Length);
        return best;
    }
}
