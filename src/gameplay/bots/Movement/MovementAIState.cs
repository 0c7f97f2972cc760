namespace Orrery.Gameplay;

/// <summary>Of a bot whose fighters go in groups.</summary>
public struct MovementAIState : IStructComponent
{
    public StackArray20<Point> pointsOfInterest;

    /// <summary>Seconds that fighters have been gathering for an attack.</summary>
    public float gatheringTime;

    /// <summary>Seconds in which all who march to an enemy's main base go on without waiting for each other.</summary>
    public float stormTime;

    /// <summary>Where fighters wait for each other, and new ones go.</summary>
    public float3 gatheringPlace;

    /// <summary>Something that units may be sent to.</summary>
    public struct Point
    {
        public bool isActive;

        /// <summary>A zone, a building, a unit or a box.</summary>
        public Entity entity;
        public bool hasLifetime;

        /// <summary>Simulated seconds at which the point is forgotten.</summary>
        public float lifetime;
        public float3 position;

        /// <summary>From the bot's main base.</summary>
        public float distanceFromBaseSqr;
        public float interestFactor;

        /// <summary>Whoever is near goes there at once.</summary>
        public bool emergency;
    }
}

/// <summary>On a unit of a bot: its task.</summary>
public struct UnitMovementAIState : IStructComponent
{
    public MovementAIState.Point point;

    /// <summary>Seconds until the unit's order is given anew.</summary>
    public float updateMoveOrderTimer;

    /// <summary>Seconds in which only something better takes the unit away.</summary>
    public float reassignTimer;

    /// <summary>Seconds that the unit waits, so that a group arrives together.</summary>
    public float timeToMove;
}

/// <summary>On a unit of a bot that was hit not long ago.</summary>
public struct UnitReceiveDamageInfo : IStructComponent
{
    public Entity damageDealer;

    /// <summary>Seconds left.</summary>
    public float receiveDamageTimer;
}
