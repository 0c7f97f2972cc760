namespace Orrery.Gameplay;

/// <summary>On a unit: its skill of one kind, so that its shots and wounds find it in one read.</summary>
public interface ISkillMarker : IStructComponent
{
    Entity skill { get; set; }
}
