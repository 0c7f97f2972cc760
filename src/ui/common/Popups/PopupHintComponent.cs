using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The panel of a hint, as large as its text.</summary>
public sealed class PopupHintComponent : Part
{
    readonly Part contentBody;
    readonly Label textComponent;

    public PopupHintComponent()
    {
        textComponent = new Label(style: Theme.Strong)
        {
            Anchor = Place.Center,
            Align = Place.Center,
            Modules = [new ListenTextSizeChangedModule()],
        };
        Children =
        [
            contentBody = new Part
            {
                Background = Theme.Panel,
                Padding = 20,
                Children = [textComponent],
            },
        ];
    }

    /// <summary>Above and below the text.</summary>
    public float vertPaddings { get; init; } = 30;

    /// <summary>Left and right of the text.</summary>
    public float horizontalPaddings { get; init; } = 100;

    /// <summary>Includes the paddings.</summary>
    public float maxWidth { get; init; } = 2259;

    public string Text => textComponent.Text;

    public void SetData(TextRef textToSet, object?[]? args) => textComponent.Text = args is { Length: > 0 } ? textToSet.With(args) : textToSet;

    protected override void OnInit() => textComponent.Module<ListenTextSizeChangedModule>()?.SetOnChangeCallback(UpdateContentSize);

    void UpdateContentSize(string value, float2 size)
    {
        var preferred = textComponent.PreferredSize(value, maxWidth - 2 * horizontalPaddings);
        (contentBody.Width, contentBody.Height) = (preferred.x + 2 * horizontalPaddings, preferred.y + 2 * vertPaddings);
    }
}
