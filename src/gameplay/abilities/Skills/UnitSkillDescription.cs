namespace Orrery.Gameplay;

public struct UnitSkillDescription : IComponentStatic
{
    /// <summary>Name of a vector icon.</summary>
    public string gameplayIcon;
}
