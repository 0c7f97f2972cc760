using Cindermoor.Interop;
using Loam.ECS;

namespace Orrery.Gameplay;

public struct IsPlayerNeutral : IStructComponent;

public struct PlayerId : IStructComponent
{
    public int id;
}

public struct PlayerData : IStructComponent
{
    public Player player;
    public Color color;
}

public struct PlayerName : IStructComponent
{
    public FixedString64 name;
}

public struct PlayerProfileId : IStructComponent
{
    public long profileId;
}

public struct PlayerAvatar : IStructComponent
{
    public UserAvatar? avatar;
}

public struct PlayerRating : IStructComponent
{
    public int rating;
}

public struct PlayerMainBase : IStructComponent
{
    public Entity entity;
}

public struct PlayerRotation : IStructComponent
{
    public float scaleFactor;
}
