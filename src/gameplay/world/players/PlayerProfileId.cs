namespace Orrery.Gameplay;

public struct PlayerProfileId : IStructComponent
{
    public long profileId;
}
