namespace Loam.ECS;

public sealed partial class ViewsModule
{
    readonly record struct Source(object source, ViewsProvider provider);

    readonly Dictionary<object, ViewId> registryTessformToId = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<ViewId, Source> registryIdToTessform = [];
    readonly List<ViewsProvider> providers = [];
    uint viewSourceIdRegistry;

    /// <summary>Ids start with 1, in the order of registration. An object always keeps its first id.</summary>
    /// <param name="customId">0 for the next free id. If the given id is already used, the next free one is taken.</param>
    public ViewId RegisterViewSource<TProvider>(object source, ViewId customId = default)
        where TProvider : ViewsProvider, new()
    {
        if (source == null)
            throw new ViewSourceIsNullException();
        if (registryTessformToId.TryGetValue(source, out var known))
            return known;
        uint id = customId == 0 ? viewSourceIdRegistry + 1 : customId.v;
        while (registryIdToTessform.ContainsKey(id))
            id = ++viewSourceIdRegistry;
        viewSourceIdRegistry = id;
        registryTessformToId.Add(source, id);
        registryIdToTessform.Add(id, new Source(source, GetProvider<TProvider>()));
        return id;
    }

    /// <summary>Existing views of the source aren't removed.</summary>
    public bool UnRegisterViewSource(object source)
    {
        if (source == null)
            throw new ViewSourceIsNullException();
        return registryTessformToId.Remove(source, out var id) && registryIdToTessform.Remove(id);
    }

    public object? GetViewSource(ViewId id) => registryIdToTessform.GetValueOrDefault(id).source;

    public ViewId GetViewSourceId(object source) => registryTessformToId.GetValueOrDefault(source);

    TProvider GetProvider<TProvider>()
        where TProvider : ViewsProvider, new()
    {
        foreach (var provider in providers)
            if (provider is TProvider found)
                return found;
        var made = new TProvider { world = world };
        made.OnConstruct();
        providers.Add(made);
        return made;
    }

    void ClearRegistry()
    {
        providers.Clear();
        registryTessformToId.Clear();
        registryIdToTessform.Clear();
        viewSourceIdRegistry = 0;
    }
}
