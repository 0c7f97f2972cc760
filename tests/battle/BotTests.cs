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
        battle.Run(1500);
        Assert.InRange(CountMade(battle, bot, building: false), 3, 100);
        Assert.InRange(CountMade(battle, bot, building: true), 1, 20);
        Assert.True(bot.Read<PlayerMainBase>().entity.IsAlive());
    }

    [Theory]
    [InlineData(-1, AIComplexity.Normal)]
    [InlineData(0, AIComplexity.Easy)]
    [InlineData(3, AIComplexity.Expert)]
    [InlineData(4, AIComplexity.Normal)]
    public void AMatchNamesTheStrengthOfItsBot(int level, AIComplexity complexity) => Assert.Equal(complexity, BotsFeature.BotLevelToAIComplexity(level));

    /// <summary>Since the battle began; the map's own units do not count as made.</summary>
    static int CountMade(TestBattle battle, Entity player, bool building)
    {
        int count = 0;
        foreach (ref readonly var made in player.Read<PlayerStats>().unitsCreated.GetEnumerator(ref battle.state.allocator))
            if (made.key % 1000 < 100 == building)
                count += made.value;
        return count;
    }
}
