namespace Orrery.Gameplay;

public struct PlayerRating : IStructComponent
{
    public int rating;
}
