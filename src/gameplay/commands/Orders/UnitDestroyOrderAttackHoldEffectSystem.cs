namespace Orrery.Gameplay;

public sealed class UnitDestroyOrderAttackHoldEffectSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-UnitDestroyOrderEffectSystem").With<UnitHasAttackView>().Without<UnitAttackOrder>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime) => UnitDestroyOrderAttackEffectSystem.RemoveMark(in unit);
}
