namespace Orrery.Gameplay;

public sealed class PerkStatusProgressSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PerkStatusProgressSystem").With<PerksStatuses>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime) => PerkStatusUtils.ProgressStatuses(in unit, deltaTime);
}
