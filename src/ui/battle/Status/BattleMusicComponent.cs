using Hollin;
using Hollin.Screens;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.UI;

/// <summary>Plays the map's music and the sound of its shore while shown. After time is up, the music changes.</summary>
sealed class BattleMusicComponent : Part, IEachFrameLate
{
    PlayingSound? theme,
        ambience;
    bool isTimeUp;

    protected override void OnShowBegin()
    {
        string map = Worlds.currentWorld.GetFeature<MapsFeature>()!.mapEntity.Read<MapId>().data?.mainAudioTheme ?? "";
        isTimeUp = false;
        theme = new SoundRef(map.Length > 0 ? map : "music-battle").Play();
        ambience = new SoundRef("ambience").Play();
    }

    protected override void OnHideBegin()
    {
        theme?.Stop();
        ambience?.Stop();
    }

    public void OnLateFrame(float seconds)
    {
        if (isTimeUp || !BattleView.IsReady)
            return;
        var player = BattleView.ActivePlayer;
        if (!player.Has<UIStateData>() || player.Read<UIStateData>() is not { isCreated: true } state || !state.value.HasFlag(UIState.SuddenDeathBegin))
            return;
        isTimeUp = true;
        theme?.Stop();
        theme = new SoundRef("music-sudden-death").Play();
    }
}
