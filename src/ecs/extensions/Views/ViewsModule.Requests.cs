using Hollin;

namespace Loam.ECS;

// Entities ask for views in the state; the pictures follow at the end of the frame. While the battle is still being loaded
// they follow at once.
public sealed partial class ViewsModule
{
    /// <summary>Gives the entity a view of its own, made from the source.</summary>
    public void InstantiateView(ViewId id, in Entity entity)
    {
        if (!Request(id, entity, DestroyViewBehaviour.DestroyWithEntity, out var request))
            return;
        if (!world.HasResetState())
            CreateVisualInstance(request.seed, request.viewInfo);
    }

    /// <summary>Makes an object that stands in the scene already, and was registered as a source, the view of the entity.</summary>
    public void AssignView(ViewId id, in Entity entity, DestroyViewBehaviour destroyViewBehaviour)
    {
        if (!Request(id, entity, destroyViewBehaviour, out var request))
            return;
        var view = (IView)registryIdToTessform[id].source;
        Register(view, request.viewInfo);
        if (!world.HasResetState())
            BringToPresent(view, request.seed, request.viewInfo);
    }

    /// <summary>Shows the entity as something else from the next frame on.</summary>
    public void ReplaceView(ViewId id, in Entity entity)
    {
        if (!entity.Has<ViewComponent>())
        {
            InstantiateView(id, entity);
            return;
        }
        if (entity.Read<ViewComponent>().viewInfo.tessformSourceId == id)
            return;
        CheckStep();
        CheckSource(id);
        ref var info = ref entity.Get<ViewComponent>().viewInfo;
        info.tessformSourceId = id;
        info.creationTick = world.GetCurrentTick();
        isRequestsDirty = true;
    }

    /// <summary>The entity wants to be shown no more.</summary>
    public void DestroyAllViews(in Entity entity)
    {
        if (!world.isActive || !entity.Has<ViewComponent>())
            return;
        CheckStep();
        if (!world.HasResetState() && GetViewByEntity(entity) is { } view && view.entity == entity)
            Recycle(view);
        // An entity that is being removed loses its components anyway.
        if (entity.IsAlive())
            entity.Remove<ViewComponent>();
        isRequestsDirty = true;
    }

    /// <summary>An entity that was made like another one gets a view of its own.</summary>
    internal void ShowCopy(in Entity copy)
    {
        if (copy.Has<ViewComponent>())
        {
            ref var info = ref copy.Get<ViewComponent>().viewInfo;
            (info.entity, info.creationTick) = (copy, world.GetCurrentTick());
        }
        isRequestsDirty = true;
    }

    /// <summary>Takes the view off its entity and leaves the picture as it is.</summary>
    public void UnassignView(IView view)
    {
        view.DoDeInitialize();
        UnRegister(view);
        view.Setup(world, default);
        isRequestsDirty = true;
    }

    bool Request(ViewId id, in Entity entity, DestroyViewBehaviour behaviour, out ViewComponent request)
    {
        request = default;
        if (world.settings.turnOffViews)
            return false;
        CheckStep();
        CheckSource(id);
        if (entity.Has<ViewComponent>())
            throw new InvalidOperationException($"View is already exist on entity {entity}");
        request.viewInfo = new ViewInfo
        {
            entity = entity,
            tessformSourceId = id,
            config = entity.Read<SourceConfig>().config,
            creationTick = world.GetCurrentTick(),
            destroyViewBehaviour = behaviour,
        };
        request.seed = world.GetSeed();
        entity.Set(request);
        isRequestsDirty = true;
        return true;
    }

    void CheckStep()
    {
        if (world.HasResetState() && !world.HasStep(WorldStep.LogicTick))
            OutOfStateException.ThrowWorldStateCheck();
    }

    void CheckSource(ViewId id)
    {
        if (!registryIdToTessform.ContainsKey(id))
            throw new ViewRegistryNotFoundException(id);
    }

    /// <summary>Makes the views match the requests.</summary>
    void UpdateRequests()
    {
        if (!isRequestsDirty)
            return;
        isRequestsDirty = false;
        for (int i = list.Length - 1; i >= 0; i--)
            if (list[i] is { } view && !IsWanted(view))
                TryRecycle(view, IsUndone(view));
        foreach (int id in world.currentState!.storage.GetAlive())
        {
            var entity = world.GetEntityById(id);
            var request = entity.Read<ViewComponent>();
            if (request.viewInfo.entity != entity || !entity.IsAlive() || IsRenderingNow(request.viewInfo))
                continue;
            try
            {
                CreateVisualInstance(request.seed, request.viewInfo);
            }
            catch (Exception e)
            {
                // The entities behind this one want to be seen too.
                Log.Exception(e);
            }
        }
    }

    static bool IsWanted(IView view) => view.entity.IsAlive() && view.entity.Read<ViewComponent>().viewInfo.IsSameRequest(view.info);

    /// <summary>Time has gone back, and what the view has shown did not happen: then it has no end to play either.</summary>
    bool IsUndone(IView view)
    {
        if (view.entity.IsAlive())
            return view.info.creationTick >= world.GetCurrentTick() || view.entity.Read<ViewComponent>().viewInfo == view.info;
        // Of an id whose entity has ended the next one counts; generations may start over.
        var next = world.GetEntityById(view.entity.id);
        return next.IsEmpty() || (short)(next.generation - view.entity.generation) <= 0;
    }

    void CreateVisualInstance(uint seed, in ViewInfo info)
    {
        if (!registryIdToTessform.TryGetValue(info.tessformSourceId, out var source))
        {
            Log.Error($"CreateVisualInstance failed while viewInfo.tessformSourceId: {info.tessformSourceId} and contains: False");
            return;
        }
        var view = source.provider.Spawn(source.source, info.tessformSourceId, info.entity);
        Register(view, info);
        BringToPresent(view, seed, info);
    }

    void Register(IView view, in ViewInfo info)
    {
        int id = info.entity.id;
        if (id >= list.Length)
            Array.Resize(ref list, Math.Max(id + 1, list.Length * 2));
        list[id] = view;
        hasChanged = true;
        view.Setup(world, info);
        view.DoInitialize();
    }

    void UnRegister(IView view)
    {
        hasChanged = true;
        if (GetViewByEntity(view.entity) == view)
            list[view.entity.id] = null;
    }

    /// <summary>Brings a new view to the present.</summary>
    void BringToPresent(IView view, uint seed, in ViewInfo info)
    {
        float age = math.max(0f, world.GetTimeFromTick(world.GetCurrentTick() - info.creationTick));
        view.entityVersion = WorldStaticCallbacks.GetEntityVersion(info.entity);
        view.ApplyState(age, immediately: true);
        view.SimulateParticles(age, seed);
    }

    void Recycle(IView view, bool isUndone = false)
    {
        if (view.info.destroyViewBehaviour == DestroyViewBehaviour.LeaveOnScene)
        {
            UnassignView(view);
            return;
        }
        // The views of a source that was unregistered are only detached from the entity: there is no provider to return them to.
        bool isGone = !registryIdToTessform.TryGetValue(view.info.tessformSourceId, out var source) || source.provider.Destroy(view, atOnce: isUndone);
        if (!isUndone)
            view.DoDestroy();
        if (isGone)
            view.DoDeInitialize();
        UnRegister(view);
    }

    /// <summary>A view that fails while it goes is gone all the same.</summary>
    void TryRecycle(IView view, bool isUndone = false)
    {
        try
        {
            Recycle(view, isUndone);
        }
        catch (Exception e)
        {
            Log.Exception(e, view);
            UnRegister(view);
        }
    }

    void RecycleAll()
    {
        for (int i = list.Length - 1; i >= 0; i--)
            if (list[i] is { } view)
                TryRecycle(view);
        Array.Clear(list);
    }
}
