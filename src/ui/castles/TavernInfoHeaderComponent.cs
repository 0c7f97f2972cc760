using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>How many taverns, altars or training slots are available.</summary>
public sealed class TavernInfoHeaderComponent : Part
{
    readonly Icon sign;
    readonly Label textTavernsOpened;
    readonly TextRef text;

    /// <param name="text">{0} is the count, such as 2/3.</param>
    public TavernInfoHeaderComponent(string icon, TextRef text)
    {
        this.text = text;
        Arrangement = Arrangement.Row;
        Gap = 12;
        Align = Place.Left;
        Background = Theme.Pill;
        Padding = new Edges(22, 9);
        Children = [sign = new Icon(icon, 28, Theme.Tide), textTavernsOpened = new Label(style: Theme.Value)];
    }

    public string Sign
    {
        set => sign.Name = value;
    }

    public void SetData(int tavernsOpened, int tavernsTotal) => textTavernsOpened.Text = text.With($"{tavernsOpened}/{tavernsTotal}");
}
