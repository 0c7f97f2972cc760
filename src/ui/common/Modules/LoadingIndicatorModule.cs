using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Shows a spinner over a busy part.</summary>
public sealed class LoadingIndicatorModule : PartModule
{
    LoadingIndicatorComponent? loadingIndicatorInstance;

    /// <summary>Offset from the middle.</summary>
    public float2 positionDelta { get; init; }

    /// <summary>The part does not fade meanwhile.</summary>
    public bool withoutOpacity { get; init; }

    public void ShowLoadingAnimation(bool show, bool immediately)
    {
        if (!withoutOpacity)
            Part.Opacity = show ? 0.8f : 1f;
        if (show)
            loadingIndicatorInstance?.Show(immediately);
        else
            loadingIndicatorInstance?.Hide(immediately);
    }

    protected override void OnInit()
    {
        if (loadingIndicatorInstance == null)
            Part.Add(
                loadingIndicatorInstance = new LoadingIndicatorComponent
                {
                    IsFloating = true,
                    Offset = positionDelta,
                    IsHiddenByDefault = true,
                }
            );
        ShowLoadingAnimation(false, immediately: false);
    }
}

public sealed class LoadingIndicatorComponent : Part
{
    public LoadingIndicatorComponent()
    {
        Transition = new Transition(Theme.PanelTime);
        Children = [new Spinner(52)];
    }
}
