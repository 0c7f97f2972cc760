namespace Orrery.Gameplay;

public sealed class OnGameEndedSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-OnGameEndedSystem").With<IsGameOver>().Push();

    public void AdvanceTick(in Entity shared, in float deltaTime)
    {
        foreach (var player in GetFeature<BotsFeature>().allAIPlayers)
            player.Read<AILogic>().value.OnGameEnded(shared.Read<IsGameOver>().winner);
    }
}
