namespace Orrery.Gameplay;

/// <summary>
/// The progress of a capture is from 0 to 1. If another player has progress in the zone, it must first fall to 0, which makes the zone neutral.
/// </summary>
public static class ZoneUtils
{
    /// <param name="time">Duration of a capture, in seconds.</param>
    public static void Capture(in Entity zone, in Entity owner, in Entity neutralPlayer, Filter allUnits, float deltaTime, float time)
    {
        if (!zone.Has<OwnerChangeRequest>())
        {
            zone.Set(new OwnerChangeRequest { owner = owner });
            return;
        }
        bool isContested = HasOtherPlayerInZone(zone, allUnits, owner);
        ref var request = ref zone.Get<OwnerChangeRequest>();
        if (isContested)
        {
            request.state = OwnerChangeState.Pause;
            return;
        }
        if (request.owner == owner)
        {
            request.state = OwnerChangeState.Continue;
            request.timer += deltaTime / time;
            if (request.timer >= 1f)
                Complete(in zone, in owner, in neutralPlayer);
            return;
        }
        request.state = OwnerChangeState.Cancel;
        request.timer -= deltaTime / time;
        if (request.timer > 0f)
            return;
        request.timer = 0f;
        request.owner = owner;
        UnitUtils.SetOwner(in zone, in neutralPlayer, sendEvent: true);
    }

    /// <summary>After the timeout, the progress decreases as fast as it increased.</summary>
    public static void StopCapturing(in Entity zone, in float deltaTime, float catchTime)
    {
        if (!zone.Has<StopOwnerChangeRequest>() && !zone.Has<OwnerChangeRequest>())
            return;
        ref var stop = ref zone.Get<StopOwnerChangeRequest>();
        stop.timer -= deltaTime;
        if (stop.timer > 0f)
            return;
        zone.Remove<StopOwnerChangeRequest>();
        if (!zone.Has<OwnerChangeRequest>())
            return;
        ref var request = ref zone.Get<OwnerChangeRequest>();
        request.state = OwnerChangeState.Cancel;
        request.timer -= deltaTime / catchTime;
        if (request.timer <= 0f)
            zone.Remove<OwnerChangeRequest>();
    }

    public static bool HasOtherPlayerInZone(Entity zone, Filter allUnits, Entity player)
    {
        var boxes = zone.Read<ZoneMapData>().zoneBounds;
        foreach (var unit in allUnits)
            if (UnitUtils.GetOwner(in unit) != player && Contains(boxes, unit.GetPosition()))
                return true;
        return false;
    }

    /// <param name="boxes"><see cref="ZoneMapData.zoneBounds"/>.</param>
    public static bool Contains(Bounds[] boxes, float3 position)
    {
        foreach (ref readonly var box in boxes.AsSpan())
            if (box.Contains(position))
                return true;
        return false;
    }

    static void Complete(in Entity zone, in Entity owner, in Entity neutralPlayer)
    {
        var previous = UnitUtils.GetOwner(in zone);
        UnitUtils.SetOwner(in zone, in owner, sendEvent: true);
        zone.Remove<OwnerChangeRequest>();
        PlayerStatisticsUtils.OnZoneCaptured(in owner, in previous, in neutralPlayer);
    }
}
