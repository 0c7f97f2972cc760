using Cindermoor.Interop;
using Hollin;
using Hollin.Screens.Testing;
using Orrery.App;

namespace Orrery.UI.Tests;

public sealed class TaskTests
{
    [Fact]
    public void EachTaskOfThePassCanBeReadOnASmallResultScreen()
    {
        using var player = new SamplePlayer();
        ((HeadlessGpu)player.test.Engine.gpu).screenSize = new int2(1024, 768);
        foreach (var task in AuthoredTables.Read<QuestsConfigProto>("quests").BattlePassTasks)
        {
            var row = new TaskComponent { Width = FinishMatchScreen.minTaskWidth };
            player.test.Open(row);
            row.SetData(
                quest: null,
                new QuestTask
                {
                    Key = task.Key,
                    QuestPoints = task.Points,
                    QuantityMax = task.Quantity,
                },
                showAnimation: false
            );
            player.test.Frame();
            Assert.Empty(LayoutCheck.FindFaults(player.test.Screens));
        }
    }
}
