namespace Orrery.Gameplay;

/// <summary>In the tick after the wound, whoever or whatever has caused it: poison and altars are gone from the tick's damage by now.</summary>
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
