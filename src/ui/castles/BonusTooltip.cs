using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>What a lord adds to his building. The mouse on it tells for how long he has served, and when the bonus grows.</summary>
public sealed class BonusTooltip : Part
{
    readonly Label bonusText;
    int bonus,
        streak = -1,
        nextStreak;

    public BonusTooltip()
    {
        Arrangement = Arrangement.Row;
        Gap = 8;
        Align = Place.Left;
        Background = Theme.Pill;
        Padding = new Edges(16, 7);
        TakesPointer = true;
        Children = [new Icon("Crown", 26, Theme.Amber), bonusText = new Label(style: Theme.Value with { Size = 24 }), new Icon("Information", 22, Theme.Dim)];
    }

    public void SetBonusValue(int value)
    {
        bonus = value;
        bonusText.Text = $"+{value}%";
        Tip = Describe();
    }

    /// <param name="days">Of the lord's service.</param>
    public void SetDaysStreak(int days)
    {
        streak = days;
        Tip = Describe();
    }

    /// <param name="days">Until the next grade, -1 at the last one.</param>
    public void SetNextStreak(int days)
    {
        nextStreak = days;
        Tip = Describe();
    }

    /// <summary>All of it for one building.</summary>
    public void SetBuilding(int percent, ulong lordId)
    {
        SetBonusValue(percent);
        SetDaysStreak(Metagame.inventory.GetLordStreak(lordId));
        SetNextStreak(Metagame.inventory.GetLordNextStreakDelta(lordId));
        // Everybody's own camp has no lord.
        IsShown = lordId != 0;
    }

    string Describe()
    {
        string text = Texts.CastleBonus.With(bonus).ToString();
        if (streak < 0)
            return text;
        return $"{text}\n{Texts.CastleStreak.With(streak)}\n{(nextStreak < 0 ? Texts.CastleBonusMost : Texts.CastleBonusNext.With(nextStreak))}";
    }
}
