using System.Reflection;

namespace Hollin;

/// <summary>The names that files can use as <c>"type"</c>, and the folders for configs of each type. Other types can't be created from a file.</summary>
public sealed class AssetTypes
{
    readonly Dictionary<string, List<Type>> byName = new(StringComparer.Ordinal);
    readonly List<(string folder, Type type)> folders = [];
    readonly Dictionary<string, Type> files = new(StringComparer.Ordinal);

    /// <summary>The default name is that of the type. Two types can share a name if no field accepts both.</summary>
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

    /// <summary>Files in this folder contain a <typeparamref name="T"/>. References to them can leave out the folder.</summary>
    public void AddFolder<T>(string folder)
        where T : class
    {
        if (!folders.Contains((folder, typeof(T))))
            folders.Add((folder, typeof(T)));
    }

    /// <summary>This file contains a <typeparamref name="T"/>. Needed for <see cref="Assets.CheckAll"/>.</summary>
    public void AddFile<T>(string path)
        where T : class => files[path] = typeof(T);

    /// <summary>Does the same as <see cref="AddFile"/> for the file of a <see cref="SingleConfig{T}"/>.</summary>
    public void AddSingle<T>()
        where T : SingleConfig<T> => AddFile<T>(PathOfSingle<T>());

    internal static string PathOfSingle<T>() => typeof(T).GetCustomAttribute<SingleConfigResourceAttribute>()?.path ?? $"configs/{typeof(T).Name}";

    /// <summary>The type with this name that can be assigned to a <paramref name="family"/>, or null.</summary>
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

    /// <summary>The names of all types that can be assigned to a <paramref name="family"/>.</summary>
    public IEnumerable<string> NamesFor(Type family) => byName.Where(p => p.Value.Exists(family.IsAssignableFrom)).Select(p => p.Key);

    /// <summary>Files that were registered one by one, with their types.</summary>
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

    /// <summary>The type that was registered for the file, or else for the innermost folder around it.</summary>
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
