namespace Orrery.Gameplay;

/// <summary>Mana that players get when the unit dies.</summary>
public struct OnUnitDestroyMana : IStructComponent
{
    /// <summary>Mana for the player who hit the unit last.</summary>
    public float valueToHitter;

    /// <summary>Mana for the unit's owner.</summary>
    public float valueToLoser;
}
