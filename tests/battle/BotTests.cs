using Orrery.Gameplay.Features.Bots;
using Orrery.Gameplay.Features.Gameplay.Core;

namespace Orrery.Tests;

public sealed class BotTests
{
    [Fact]
    public void ABotPlaysCardsAndBuildsOnItsPlots()
    {
        using var battle = TestBattle.Start(bots: true);
        var bot = battle.world.GetFeature<PlayersFeature>()!.GetPlayerEntityByActorId(2);
        // Three minutes at most.
        for (int second = 0; second < 180 && (CountMade(battle, in bot) < 3 || bot.Read<PlayerStats>().rebuilds.Count == 0); second++)
            battle.Run(30);
        Assert.InRange(CountMade(battle, in bot), 3, 100);
        Assert.InRange(bot.Read<PlayerStats>().rebuilds.Count, 1, 10);
        Assert.True(bot.Read<PlayerMainBase>().entity.IsAlive());
    }

    [Theory]
    [InlineData(-1, AIComplexity.Normal)]
    [InlineData(0, AIComplexity.Easy)]
    [InlineData(3, AIComplexity.Expert)]
    [InlineData(4, AIComplexity.Normal)]
    public void AMatchNamesTheStrengthOfItsBot(int level, AIComplexity complexity) => Assert.Equal(complexity, BotsFeature.BotLevelToAIComplexity(level));

    static int CountMade(TestBattle battle, in Entity player)
    {
        int count = 0;
        foreach (ref readonly var made in player.Read<PlayerStats>().unitsCreated.GetEnumerator(ref battle.state.allocator))
            count += made.value;
        return count;
    }
}
