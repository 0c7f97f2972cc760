namespace Orrery.Gameplay;

/// <summary>On a unit: the visual effect of an active skill.</summary>
public interface ISkillEffect : IStructComponent
{
    Entity effect { get; set; }
}
