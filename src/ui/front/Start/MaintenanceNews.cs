using System.Globalization;
using Cindermoor.Interop;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>While its screen is shown, informs the player of announced maintenance.</summary>
sealed class MaintenanceNews : Part
{
    const string popup = "maintenance-soon";

    protected override void OnShowBegin()
    {
        var news = Session.current.serverEvents;
        news.maintenanceEvent += Announce;
        OwnWhileShown(R3.Disposable.Create(() => news.maintenanceEvent -= Announce));
    }

    /// <summary>Takes an earlier announcement back if the maintenance was cancelled or has begun.</summary>
    public static void Announce(MaintenanceChange coming)
    {
        if (!Session.current.IsStillToCome(coming))
        {
            PopupConfig.Named(popup).Hide();
            return;
        }
        var start = coming.StartTime.ToDateTime();
        object[] times =
        [
            start.ToString("HH:mm", CultureInfo.InvariantCulture),
            (int)Math.Ceiling((start - Session.current.GetServerTime()).TotalMinutes),
            (int)coming.Duration.ToTimeSpan().TotalMinutes,
        ];
        // In a battle only a hint is shown.
        if (RootScreen.IsFighting)
            PopupHintScreen.Show(Texts.MaintenanceSoon, times);
        else
            PopupConfig.Named(popup, times).WithButton(PopupButtonName.Ok).ShowOnce();
    }
}
