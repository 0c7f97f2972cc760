namespace Orrery;

/// <summary>The screens over a battle. They stand on a higher floor, which hands them to <see cref="Battle.screens"/>.</summary>
public interface IBattleScreens
{
    /// <summary>A battle with screens of its own begins to load. Done when all others have gone.</summary>
    Task MakeRoom();

    /// <summary>The battle stands and wants its screens.</summary>
    void Show(Battle battle);

    /// <summary>The battle's scene has gone. Done when everything that showed it has gone too.</summary>
    Task Hide();
}
