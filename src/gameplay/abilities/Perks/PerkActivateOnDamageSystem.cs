namespace Orrery.Gameplay;

public sealed class PerkActivateOnDamageSystem : SystemBase, IAdvanceTickPre, IWaitsFor<PerkActivateOnDamage>
{
    Filter hurt;

    public override void OnConstruct() => hurt = Filter.Create("Filter-Perks-PerkActivateOnDamageSystem").With<Damage>().Push();

    public void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in hurt)
        {
            if (!(unit.Read<Damage>().regular > 0f))
                continue;
            var perks = GetFeature<UnitPerksFeature>().GetPerks(in unit);
            while (perks.MoveNext<PerkActivateOnDamage>(out var perk, out _))
                UnitPerksFeature.CreatePerkActivationEvent(in unit, in unit, perk, unit.Read<UnitTypeComponent>().unitType);
        }
    }
}
