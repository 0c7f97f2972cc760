namespace Orrery.Gameplay;

public struct TacticAIState : IStructComponent
{
    public StackArray20<Area> areas;

    /// <summary>Dangerous ground around an enemy.</summary>
    public struct Area
    {
        public Entity unit;

        /// <summary>1 while the place is taken.</summary>
        public byte isActive;
        public int index;
        public float3 center;
        public float radius;

        /// <summary>In a second, by all enemies who reach the middle.</summary>
        public float damage;

        /// <summary>Of the same enemies.</summary>
        public float healthSum;

        /// <summary>Seconds until the area is forgotten.</summary>
        public float cooldown;
    }
}
