using Hollin.Screens;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.UI;

/// <summary>The match in one line of figures: how long it took, who has fallen, and what ground was won.</summary>
sealed class MatchFiguresComponent : Part
{
    readonly Label time = Figure(),
        defeated = Figure(),
        lost = Figure(),
        ground = Figure();

    public MatchFiguresComponent()
    {
        (Arrangement, Background, Padding, Gap) = (Arrangement.Row, Theme.Pill, new Edges(30, 12), 34);
        Children = [Entry("TimerSand", time), Entry("SwordCross", defeated), Entry("Skull", lost), Entry("Flag", ground)];
    }

    public void SetInfo(in Entity own, IReadOnlyList<Entity> players)
    {
        IsShown = own.IsAlive() && own.Has<PlayerStats>();
        if (!IsShown)
            return;
        ref readonly var stats = ref own.Read<PlayerStats>();
        int fallen = 0;
        foreach (var player in players)
            if (player != own && player.Has<PlayerStats>())
                fallen += player.Read<PlayerStats>().kills.Count;
        time.Text = TimeText.Clock(MathF.Floor(Worlds.currentWorld.ReadSharedData<Orrery.Gameplay.GameTime>().elapsed));
        defeated.Text = Texts.ResultDefeated.With(stats.kills.Count);
        lost.Text = Texts.ResultLost.With(fallen);
        ground.Text = Texts.ResultGround.With(stats.capturedEnemyZones + stats.capturedNeutralZones);
    }

    static Label Figure() => new("", Theme.Value with { Size = 28 });

    static Row Entry(string icon, Label figure) => new() { Gap = 10, Children = [new Icon(icon, 30, Theme.Light), figure] };
}
