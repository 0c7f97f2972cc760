using Orrery.Gameplay.Features.Gameplay.Core;
using float3 = Hollin.float3;

namespace Orrery.Tests;

/// <summary>Fighters as the game has them, on open ground.</summary>
public sealed class FightTests : IDisposable
{
    const int fiddler = 1101, needler = 1102;

    readonly TestBattle battle = TestBattle.StartOnOpenGround();

    public void Dispose() => battle.Dispose();

    [Theory]
    [InlineData(fiddler, 4)]
    [InlineData(needler, 8)]
    public void TwoWhoMeetFightUntilOneFalls(int type, int distance)
    {
        var (one, two) = (Entity.Empty, Entity.Empty);
        battle.InTick(() => (one, two) = (Spawn(type, player: 1, at: new float3(-distance, 0f, 0f)), Spawn(type, player: 2, at: new float3(distance, 0f, 0f))));
        for (int i = 0; i < 900 && one.IsAlive() && two.IsAlive(); i++)
            battle.Run(1);
        Assert.False(one.IsAlive() && two.IsAlive());
    }

    Entity Spawn(int type, int player, float3 at)
    {
        var config = battle.world.GetFeature<UnitsFeature>()!.GetLoadedDataConfig(type, ensureLoad: true)!;
        var unit = UnitUtils.Spawn(config, battle.world.GetFeature<PlayersFeature>()!.GetPlayerEntityByActorId(player));
        unit.SetPosition(at);
        return unit;
    }
}
