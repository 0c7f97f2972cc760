namespace Orrery.Gameplay;

/// <summary>What a unit's death pays.</summary>
public struct OnUnitDestroyMana : IStructComponent
{
    /// <summary>Mana for the player who hit it last.</summary>
    public float valueToHitter;

    /// <summary>Mana for its owner.</summary>
    public float valueToLoser;
}
