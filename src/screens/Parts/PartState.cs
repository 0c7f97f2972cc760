namespace Hollin.Screens;

/// <summary>The phases in the life of a screen or part. Their order counts: <c>State &gt;= PartState.Shown</c> means shown or later.</summary>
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

/// <summary>Events in the life of screens and parts. Analytics uses their names.</summary>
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
