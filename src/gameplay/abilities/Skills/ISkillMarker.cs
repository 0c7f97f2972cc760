namespace Orrery.Gameplay;

/// <summary>On a unit: refers to its skill of one kind, so that systems for bullets and hits find the skill with a single read.</summary>
public interface ISkillMarker : IStructComponent
{
    Entity skill { get; set; }
}
