namespace Orrery.Gameplay;

/// <summary>
/// Activates perks in the tick after the damage, whatever its source. The damage itself can't be checked for this, since it no longer contains that of
/// poison and altars.
/// </summary>
public sealed class PerkActivateOnDamageSystem : PerkOwnSystem<PerkActivateOnDamage>
{
    Filter units;

    public override void OnConstruct() => units = Filter.Create("Filter-Perks-PerkActivateOnDamageSystem").With<LastTimeGotDamage>().With<UnitPerks>().Push();

    public override void AdvanceTickPre(in float deltaTime)
    {
        float lastTick = (world.GetCurrentTick().v - 1) * world.GetTickTime();
        foreach (var unit in units)
            if (unit.Read<LastTimeGotDamage>().time == lastTick)
                Activate(in unit);
    }
}
