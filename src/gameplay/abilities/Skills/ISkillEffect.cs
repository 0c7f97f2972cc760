namespace Orrery.Gameplay;

/// <summary>On a unit: the effect that shows a skill at work.</summary>
public interface ISkillEffect : IStructComponent
{
    Entity effect { get; set; }
}
