using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A building's bonus from its lord. The tooltip says how long the lord has served, and when the bonus grows.</summary>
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

    /// <param name="days">Days of service.</param>
    public void SetDaysStreak(int days)
    {
        streak = days;
        Tip = Describe();
    }

    /// <param name="days">Days to the next bonus; -1 at the last.</param>
    public void SetNextStreak(int days)
    {
        nextStreak = days;
        Tip = Describe();
    }

    /// <summary>Shows a building's bonus.</summary>
    public void SetBuilding(int percent, ulong lordId)
    {
        SetBonusValue(percent);
        SetDaysStreak(Metagame.inventory.GetLordStreak(lordId));
        SetNextStreak(Metagame.inventory.GetLordNextStreakDelta(lordId));
        // The default camp has no lord.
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
