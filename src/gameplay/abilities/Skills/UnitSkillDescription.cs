namespace Orrery.Gameplay;

public struct UnitSkillDescription : IComponentStatic
{
    /// <summary>Not used: cards show the ability icons from <see cref="UnitDescription"/>.</summary>
    public string gameplayIcon;
}
