namespace Orrery.Gameplay;

public struct ForcedShaking : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float timeLeft;
}
