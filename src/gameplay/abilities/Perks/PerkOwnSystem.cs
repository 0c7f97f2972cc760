namespace Orrery.Gameplay;

/// <summary>Waits for something that happens to units, and lets their perks act on themselves.</summary>
public abstract class PerkOwnSystem<TCondition> : SystemBase, IAdvanceTickPre, IWaitsFor<TCondition>
    where TCondition : struct, IComponentStatic
{
    public abstract void AdvanceTickPre(in float deltaTime);

    /// <param name="perkId">Activates only this perk, with those that belong to it; 0 for all.</param>
    protected void Activate(in Entity unit, int perkId = 0)
    {
        var perks = GetFeature<UnitPerksFeature>().GetPerks(in unit);
        while (perks.MoveNext<TCondition>(out var perk, out _))
            if (perkId == 0 || perk.Read<PerkId>().perkId == perkId)
                UnitPerksFeature.CreatePerkActivationEvent(in unit, perk, in unit, in unit, in unit);
    }
}
