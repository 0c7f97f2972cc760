namespace Hollin.Screens;

/// <summary>Where a screen or a part stands in its life. The order counts: <c>State &gt;= PartState.Shown</c> is "shown or past it".</summary>
public enum PartState
{
    NotInitialized,
    Initializing,
    Loading,
    Loaded,
    Initialized,
    Showing,
    Shown,
    Hiding,
    Hidden,
    DeInitializing,
    DeInitialized,
}

/// <summary>What happens to screens and parts. The names go into analytics.</summary>
public enum WindowEvent
{
    None,
    OnInitialize,
    OnDeInitialize,
    OnShowBegin,
    OnShowEnd,
    OnHideBegin,
    OnHideEnd,
    OnFocusTook,
    OnFocusLost,
    OnLayoutReady,
}
