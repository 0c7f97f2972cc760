using Loam.ECS;

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.AutoDestroyOnAttack.Components
{
    public struct AutoDestroyOnAttack : IStructComponent
    {
        /// <summary>The unit goes after so many attacks.</summary>
        public int value;
    }

    public struct AutoDestroyOnAttackCounter : IStructComponent
    {
        /// <summary>Attacks so far.</summary>
        public int value;
    }
}

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.UnitDestroy.Components
{
    /// <summary>What a unit's death pays.</summary>
    public struct OnUnitDestroyMana : IStructComponent
    {
        /// <summary>Mana for the player who hit it last.</summary>
        public int valueToHitter;
        /// <summary>Mana for its owner.</summary>
        public int valueToLoser;
    }
}
