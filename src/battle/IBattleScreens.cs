namespace Orrery;

/// <summary>The screens over a battle. They stand on a higher floor, which hands them to <see cref="Battle.screens"/>.</summary>
public interface IBattleScreens
{
    /// <summary>The battle stands and wants its screens.</summary>
    void Show(Battle battle);

    /// <summary>The battle's scene has gone. Everything that showed it goes too.</summary>
    void Hide();
}
