namespace Loam.ECS;

// The same access as that of the entity extensions, for code that holds a world.
public sealed partial class World
{
    readonly int[] filterTypeIds = NewFilterTypeIds();
    int lastFilterTypeId = -1;

    public ref T GetData<T>(scoped in Entity entity) where T : struct, IComponentBase => ref currentState!.Get<T>(entity);
    public ref readonly T ReadData<T>(scoped in Entity entity) where T : struct, IComponentBase => ref currentState!.Read<T>(entity);
    public bool HasData<T>(in Entity entity) where T : struct, IComponentBase => currentState!.Has<T>(entity);
    public bool TryReadData<T>(in Entity entity, out T value) where T : struct, IComponentBase => currentState!.TryRead(entity, out value);
    public void SetData<T>(in Entity entity) where T : struct, IComponentBase => currentState!.Set<T>(entity, default);
    public void SetData<T>(in Entity entity, in T value) where T : struct, IComponentBase => currentState!.Set(entity, value);

    /// <inheritdoc cref="State.Set{T}(in Entity, in T, ComponentLifetime, float)"/>
    public void SetData<T>(in Entity entity, in T value, ComponentLifetime lifetime, float seconds = 0f) where T : struct, IComponentBase =>
        currentState!.Set(entity, value, lifetime, seconds);

    public bool RemoveData<T>(in Entity entity) where T : struct, IComponentBase => currentState!.Remove<T>(entity);

    /// <summary>For writing; the shared entity gets the component when it lacks it.</summary>
    public ref T GetSharedData<T>() where T : struct, IComponentBase => ref GetData<T>(currentState!.sharedEntity);
    public ref readonly T ReadSharedData<T>() where T : struct, IComponentBase => ref ReadData<T>(currentState!.sharedEntity);
    public bool HasSharedData<T>() where T : struct, IComponentBase => HasData<T>(currentState!.sharedEntity);
    public void SetSharedData<T>(in T value = default) where T : struct, IComponentBase => SetData(currentState!.sharedEntity, value);

    public void SetSharedData<T>(in T value, ComponentLifetime lifetime) where T : struct, IComponentBase =>
        SetData(currentState!.sharedEntity, value, lifetime);

    public bool RemoveSharedData<T>() where T : struct, IComponentBase => RemoveData<T>(currentState!.sharedEntity);

    /// <inheritdoc cref="State.AddNextTickNotification{T}"/>
    public void AddNextTickNotification<T>(in Entity entity, in T value) where T : struct, IComponentBase =>
        currentState!.AddNextTickNotification(entity, value);

    /// <summary>By type number, for code that does not know the type.</summary>
    public void SetData(in Entity entity, IComponentBase value, int typeId) => ComponentTypesRegistry.Get(typeId).SetObject(currentState!, entity, value);

    /// <inheritdoc cref="SetData(in Entity, IComponentBase, int)"/>
    public bool RemoveData(in Entity entity, int typeId) => ComponentTypesRegistry.Get(typeId).Remove(currentState!, entity);

    /// <inheritdoc cref="SetData(in Entity, IComponentBase, int)"/>
    public IComponentBase? ReadData(in Entity entity, int typeId) => ComponentTypesRegistry.Get(typeId).ReadObject(currentState!, entity);

    public bool HasDataBit(in Entity entity, int typeId) => currentState!.HasDataBit(entity, typeId);
    public bool HasSharedDataBit(int typeId) => currentState!.HasDataBit(currentState.sharedEntity, typeId);

    /// <summary>Sets a component beside the state until the end of the tick. True when the entity did not have it yet.</summary>
    public bool SetOneShot<T>(in Entity entity, in T value = default) where T : struct, IComponentBase
    {
        bool isNew = noState.Of<T>().Set(entity, value);
        if (isNew && FilterTypeIdOf(AllComponentTypes<T>.typeId) is >= 0 and var filterTypeId)
            currentState!.storage.Set(entity.id, filterTypeId);
        currentState!.CountChange(entity);
        return isNew;
    }

    /// <inheritdoc cref="SetOneShot{T}"/>
    public bool RemoveOneShot<T>(in Entity entity) where T : struct
    {
        if (!noState.Of<T>().Remove(entity.id))
            return false;
        if (FilterTypeIdOf(AllComponentTypes<T>.typeId) is >= 0 and var filterTypeId)
            currentState!.storage.Remove(entity.id, filterTypeId);
        currentState!.CountChange(entity);
        return true;
    }

    public bool HasOneShot<T>(in Entity entity) where T : struct, IComponentBase => noState.Of<T>().Has(entity.id);
    public T ReadOneShot<T>(in Entity entity) where T : struct, IComponentBase => noState.Of<T>().Read(entity.id);

    /// <summary>The number under which archetypes know the component type; -1 while no filter names it.</summary>
    internal int FilterTypeIdOf(int typeId) => filterTypeIds[typeId];

    internal int filterTypeCount => lastFilterTypeId + 1;

    // Numbered for each world, so that what else the process has played does not change the archetypes.
    internal int NameFilterType(int typeId)
    {
        if (filterTypeIds[typeId] < 0)
            filterTypeIds[typeId] = ++lastFilterTypeId;
        return filterTypeIds[typeId];
    }

    static int[] NewFilterTypeIds()
    {
        int[] ids = new int[ComponentTypesRegistry.maxTypes];
        Array.Fill(ids, -1);
        return ids;
    }
}
