namespace Orrery.Gameplay;

public sealed class UpdateCooldownSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-UpdateCooldownSystem").With<UnitSkillCooldown>().Push();

    public void AdvanceTick(in Entity skill, in float deltaTime) => skill.Get<UnitSkillCooldown>().timer -= deltaTime;
}
