using System.Globalization;
using Cindermoor.Interop;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>As part of a screen it tells of each maintenance that is announced while the screen is shown.</summary>
sealed class MaintenanceNews : Part
{
    protected override void OnShowBegin()
    {
        var news = Session.current.serverEvents;
        news.maintenanceEvent += Tell;
        OwnWhileShown(R3.Disposable.Create(() => news.maintenanceEvent -= Tell));
    }

    /// <summary>Does nothing when it has begun, or is called off.</summary>
    public static void Tell(MaintenanceChange coming)
    {
        if (!Session.current.IsStillToCome(coming))
            return;
        var start = coming.StartTime.ToDateTime();
        object[] times =
        [
            start.ToString("HH:mm", CultureInfo.InvariantCulture),
            (int)Math.Ceiling((start - Session.current.GetServerTime()).TotalMinutes),
            (int)coming.Duration.ToTimeSpan().TotalMinutes,
        ];
        // A battle has no time for windows.
        if (RootScreen.IsFighting)
            PopupHintScreen.Show(Texts.MaintenanceSoon, times);
        else
            PopupConfig.Named("maintenance-soon", times).WithButton(PopupButtonName.Ok).Show();
    }
}
