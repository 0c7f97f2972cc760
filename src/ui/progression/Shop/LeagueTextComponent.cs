using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The league that an offer is made for.</summary>
public sealed class LeagueTextComponent(TextStyle? style = null) : Label("", style ?? Theme.Note)
{
    public void SetInfo(int league) => Text = Texts.ShopLeague.With(league);
}
