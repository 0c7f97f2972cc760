namespace Orrery.Gameplay;

/// <summary>Event of one tick: the zone is new.</summary>
public struct ZoneInitialization : IStructComponent
{
    public bool hasMainBase;
}
