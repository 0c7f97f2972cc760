namespace Orrery.Gameplay;

public struct UnitSkillDescription : IComponentStatic
{
    /// <summary>Shown nowhere: cards take the icons of abilities from <see cref="UnitDescription"/>.</summary>
    public string gameplayIcon;
}
