namespace Orrery.Gameplay;

/// <summary>Changes the damage of hits in zones with such an owner.</summary>
public struct ElixirActionModifyTriggerEntityDamageInZone : IStructComponent
{
    public ElixirZoneOwnerType ownerType;
    public float damageMultiplier;
}

/// <summary>Ally only includes zones of the same player.</summary>
[Flags]
public enum ElixirZoneOwnerType : byte
{
    None,
    Ally,
    Enemy,
    Neutral = 4,
}

public sealed class ElixirModifyTriggerEntityDamageInZoneSystem : ElixirHitSystem<ElixirActionModifyTriggerEntityDamageInZone>
{
    Filter zones;

    public override void OnConstruct()
    {
        base.OnConstruct();
        zones = Filter.Create("Filter-ElixirModifyTriggerEntityDamageInZoneSystem-AllZones").With<IsZone>().With<ZoneMapData>().Push();
    }

    protected override void Apply(in Entity trigger, in ElixirActionModifyTriggerEntityDamageInZone action)
    {
        if ((action.ownerType & GetZoneOwnerType(in trigger)) != 0)
            Multiply(in trigger, action.damageMultiplier);
    }

    /// <summary>Returns the owner type of the first zone that contains the entity.</summary>
    ElixirZoneOwnerType GetZoneOwnerType(in Entity triggerEntity)
    {
        var position = triggerEntity.GetPosition();
        foreach (var zone in zones)
        foreach (var bounds in zone.Read<ZoneMapData>().zoneBounds)
        {
            if (!bounds.Contains(position))
                continue;
            var owner = UnitUtils.GetOwner(in zone);
            if (owner == UnitUtils.GetOwner(in triggerEntity))
                return ElixirZoneOwnerType.Ally;
            return owner == GetFeature<PlayersFeature>().neutralPlayer ? ElixirZoneOwnerType.Neutral : ElixirZoneOwnerType.Enemy;
        }
        return ElixirZoneOwnerType.None;
    }
}
