namespace Orrery.Gameplay;

/// <summary>The mist that hides the object.</summary>
public struct ObjectMistZone : IStructComponent
{
    public Entity mistZone;
}
