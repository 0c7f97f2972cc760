using System.Globalization;
using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Small print for bug reports: versions, player, match. Placed above all headers, where nothing scrolls.</summary>
public sealed class AppVersionScreen : Screen, IEachFrameLate
{
    readonly Label textComponent;
    long playerId = -1,
        matchId = -1;

    public AppVersionScreen()
    {
        // Popups may darken it.
        (Level, TakesFocus, LetsPointerThrough) = (ScreenLevel.Loader, false, true);
        Children =
        [
            textComponent = new Label(style: Theme.Note)
            {
                Anchor = Place.TopRight,
                Margin = new Edges(0, 8, Theme.Margin, 0),
                Opacity = 0.8f,
            },
        ];
    }

    public void OnLateFrame(float seconds)
    {
        long player = Metagame.profile.data.Value?.Base?.Id ?? 0,
            match = Metagame.matchId;
        if (player == playerId && match == matchId)
            return;
        (playerId, matchId) = (player, match);
        string text = $"v.{Engine.current.program.version} m.{NetworkConfig.instance.GetMatchmakingVersion()}";
        if (player != 0)
            text += string.Create(CultureInfo.InvariantCulture, $" p.{player}");
        if (match >= 1)
            text += string.Create(CultureInfo.InvariantCulture, $" b.{match}");
        textComponent.Text = text;
    }
}
