namespace Orrery.Gameplay;

/// <summary>A capture that was interrupted and will expire.</summary>
public struct StopOwnerChangeRequest : IStructComponent
{
    public float timer;
}
