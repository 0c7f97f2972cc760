namespace Orrery.Gameplay;

/// <summary>A capture that runs out.</summary>
public struct StopOwnerChangeRequest : IStructComponent
{
    public float timer;
}
