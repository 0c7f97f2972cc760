using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The league for which an offer is filled.</summary>
public sealed class LeagueTextComponent(TextStyle? style = null) : Label("", style ?? Theme.Note)
{
    public void SetInfo(int league) => Text = Texts.ShopLeague.With(league);
}
