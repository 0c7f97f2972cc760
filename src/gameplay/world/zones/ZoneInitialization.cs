namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: the zone is new.</summary>
public struct ZoneInitialization : IStructComponent
{
    public bool hasMainBase;
}
