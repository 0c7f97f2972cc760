using Hollin.Screens;
using Loam.ECS;
using Orrery.Gameplay.Features.Gameplay.Core;
using Orrery.Meta;

namespace Orrery.UI.Replay;

/// <summary>Over a battle that is played again: in place of the player's hand it has the viewer's controls.</summary>
public sealed class ReplayScreen : Screen, IEachFrameLate
{
    readonly ReplayComponent replayComponent;

    public ReplayScreen()
    {
        (Level, LetsPointerThrough) = (ScreenLevel.Hud, true);
        Children = [replayComponent = new ReplayComponent { Width = Length.Fill, Height = Length.Fill }];
    }

    protected override void OnShowBegin()
    {
        replayComponent.SetInfo(Battle.current!.parameters.replayDurationInTicks);
        // The match as the player saw it, whatever his number was.
        long ownId = Metagame.profile.data.Value?.Base.Id ?? 0;
        int own = PlayersFeature.PlayersOf(Battle.current.parameters.replayMatchmakeResponse!.Match).ToList().FindIndex(player => player.Profile.Id == ownId);
        if (own > 0)
            Worlds.currentWorld.GetFeature<PlayersFeature>()!.SetActivePlayer(own + 1, notify: true);
    }

    public void OnLateFrame(float seconds)
    {
        if (Battle.current?.parameters.type == BattleType.Replay && Worlds.current is { } world && world.IsLoaded() && world.GetState<OrreryState>().gameIsStarted)
            replayComponent.OnUpdate(seconds);
    }
}
