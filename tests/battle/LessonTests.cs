using Hollin;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Tests;

/// <summary>The two battles that a new player plays first.</summary>
public sealed class LessonTests : IDisposable
{
    readonly List<string> messages = [];
    string? shown;
    int played;

    public LessonTests()
    {
        Battle.onMessage += RecordMessage;
        Battle.onMessagesHidden += ClearMessage;
    }

    public void Dispose()
    {
        Battle.onMessage -= RecordMessage;
        Battle.onMessagesHidden -= ClearMessage;
    }

    [Fact]
    public void FollowingTheFirstLessonWinsWithinTwoMinutes()
    {
        using var battle = TestBattle.Start(mapId: 6, bots: true);
        Follow(
            battle,
            seconds: 120,
            message =>
            {
                switch (message)
                {
                    case "Lesson.Send":
                        Send(battle, "Altar");
                        break;
                    case "Lesson.Card":
                        Play(battle);
                        break;
                    case "Lesson.Yard":
                        Send(battle, "Foe's yard");
                        break;
                }
            }
        );
        Assert.Equal(["Lesson.Send", "Lesson.Altar", "Lesson.Card", "Lesson.Yard"], messages.Where(static text => !text.EndsWith("Hint")));
        // Everybody has already been sent.
        Assert.DoesNotContain("Lesson.Yard.Hint", messages);
    }

    [Fact]
    public void AnIdlePlayerGetsAHintAndDoesNotLoseTheFirstLesson()
    {
        using var battle = TestBattle.Start(mapId: 6, bots: true);
        battle.Run((int)(180 / TestBattle.tick));
        Assert.False(battle.state.gameOver);
        Assert.Equal(["Lesson.Send", "Lesson.Send.Hint"], messages);
    }

    [Fact]
    public void FollowingTheSecondLessonWinsBeforeSuddenDeath()
    {
        using var battle = TestBattle.Start(mapId: 7, bots: true);
        Follow(
            battle,
            seconds: 290,
            message =>
            {
                switch (message)
                {
                    case "Lesson.Mana":
                        Play(battle);
                        break;
                    case "Lesson.Plot":
                        Build(battle);
                        break;
                    case "Lesson.Hall":
                        Play(battle);
                        Send(battle, "Foe's hall");
                        break;
                }
            }
        );
        Assert.Equal(["Lesson.Mana", "Lesson.Plot", "Lesson.Night", "Lesson.Hall"], messages.Where(static text => !text.EndsWith("Hint")));
        // While the fighters are busy, the player has time for hints about mana.
        Assert.Contains("Lesson.Clam.Hint", messages);
        Assert.Contains("Lesson.Shell.Hint", messages);
    }

    [Fact]
    public void WithoutAttacksTheSecondLessonRepeatsHowToAttackAndGoesOn()
    {
        using var battle = TestBattle.Start(mapId: 7, bots: true);
        battle.Run((int)(8 / TestBattle.tick));
        Play(battle);
        battle.Run((int)(3 / TestBattle.tick));
        Build(battle);
        battle.Run((int)(60 / TestBattle.tick));
        Assert.Equal("Lesson.Hall", shown);
        Assert.False(battle.state.gameOver);
    }

    // The army dies, and the player builds before playing the requested card.
    [Fact]
    public void AnEarlyAttackDoesNotBreakTheSecondLesson()
    {
        using var battle = TestBattle.Start(mapId: 7, bots: true);
        Send(battle, "Foe's hall");
        battle.Run((int)(40 / TestBattle.tick));
        Assert.Equal(0, Fighters(battle));
        Build(battle);
        Follow(
            battle,
            seconds: 240,
            message =>
            {
                Play(battle);
                if (message == "Lesson.Hall" && Fighters(battle) > 8)
                    Send(battle, "Foe's hall");
            }
        );
    }

    void RecordMessage(string text, float seconds) => messages.Add(shown = text);

    void ClearMessage() => shown = null;

    // Plays like a beginner: reads, then acts, and repeats it every few seconds until the next text.
    void Follow(TestBattle battle, int seconds, Action<string> answer)
    {
        const int reading = 30,
            patience = 150;
        string last = "";
        int since = 0;
        for (int i = 0; i < seconds / TestBattle.tick && !battle.state.gameOver; i++)
        {
            battle.Run(1);
            string now = messages.LastOrDefault(static text => !text.EndsWith("Hint"), "");
            since = now == last ? since + 1 : 0;
            last = now;
            if (since % patience == reading)
                answer(now);
        }
        Assert.True(battle.state.gameOver, $"The battle hasn't ended. Messages: {string.Join(", ", messages)}");
        Assert.True(Player(battle).Has<IsWinner>());
    }

    void Play(TestBattle battle)
    {
        var hall = Player(battle).Read<PlayerMainBase>().entity;
        var deck = PlayerUtils.GetUnitsDeck(Player(battle));
        var card = deck[played++ % deck.Length];
        battle
            .world.GetFeature<InputFeature>()!
            .CreateUnit(
                new PlayerActionCreateUnit
                {
                    unitType = card.type,
                    unitSlotId = card.slotId,
                    position = hall.GetPosition() + new float3(12, 0, 0),
                }
            );
    }

    static void Build(TestBattle battle) =>
        battle.world.GetFeature<InputFeature>()!.UpgradeBuilding(new PlayerActionUpgradeBuilding { targetType = 1003, position = PlaceOf(battle, "Plot") });

    static int Fighters(TestBattle battle)
    {
        int count = 0;
        foreach (var unit in battle.world.GetFeature<UnitsFeature>()!.allUnits)
            if (unit.Has<UnitCanMove>() && UnitUtils.GetOwner(unit) == Player(battle))
                count++;
        return count;
    }

    static void Send(TestBattle battle, string place) =>
        battle.world.GetFeature<InputFeature>()!.MoveAllUnits(new PlayerActionMoveAllUnits { position = PlaceOf(battle, place) });

    static float3 PlaceOf(TestBattle battle, string place) =>
        battle.world.GetFeature<MapsFeature>()!.mapEntity.Read<MapId>().data.locations.Find(one => one.name == place)!.position;

    static Entity Player(TestBattle battle) => battle.world.GetFeature<PlayersFeature>()!.GetPlayerEntityByActorId(1);
}
