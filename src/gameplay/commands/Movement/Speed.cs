namespace Orrery.Gameplay;

public struct Speed : IStructComponent
{
    /// <summary>Speed of a unit or bullet, in world units per second.</summary>
    public float value;
}

public struct SpeedRuntime : IStructComponent
{
    public float value;
}
