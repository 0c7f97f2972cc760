namespace Orrery.Gameplay;

public struct Speed : IStructComponent
{
    /// <summary>World units a second, of units and of bullets.</summary>
    public float value;
}

public struct SpeedRuntime : IStructComponent
{
    public float value;
}
