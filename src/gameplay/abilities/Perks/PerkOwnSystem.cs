namespace Orrery.Gameplay;

/// <summary>Waits for something that happens to units, and lets their perks act on themselves.</summary>
public abstract class PerkOwnSystem<TCondition> : SystemBase, IAdvanceTickPre, IWaitsFor<TCondition>
    where TCondition : struct, IComponentStatic
{
    public abstract void AdvanceTickPre(in float deltaTime);

    protected void Activate(in Entity unit)
    {
        var perks = GetFeature<UnitPerksFeature>().GetPerks(in unit);
        while (perks.MoveNext<TCondition>(out var perk, out _))
            UnitPerksFeature.CreatePerkActivationEvent(in unit, perk, in unit, in unit, in unit);
    }
}
