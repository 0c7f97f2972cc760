using Loam.ECS;

namespace Orrery.Gameplay.Common.Components
{
    public struct PlayerMana : IStructComponent
    {
        public int value;
        public int prevValue;
        /// <summary>Below 0: no limit.</summary>
        public int max;
        public int prevMax;
    }

    /// <summary>All gains and spendings of a tick, applied together once.</summary>
    public struct PlayerManaAdd : IStructComponent
    {
        public int value;
    }
}

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.PlayerMana.Components
{
    public struct AddMaxMana : IStructComponent
    {
        /// <summary>What an active building adds to its owner's limit.</summary>
        public int value;
    }

    public struct ManaCost : IComponentStatic
    {
        /// <summary>Mana for one card.</summary>
        public int cost;
    }
}
