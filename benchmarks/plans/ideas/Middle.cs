using Hollin;

namespace Orrery.Benchmarks.Plans;

/// <summary>Fights for each mine and altar on his half, stands between them, and leaves the other hall alone until its walls wear.</summary>
sealed class Middle : Plan
{
    const float firstFight = 35f,
        wornWalls = 170f;
    const int leastArmy = 10,
        wave = 16;

    /// <summary>Of the way to the other hall.</summary>
    const float post = 0.35f;
    const float near = 40f;

    protected override void TakeStep()
    {
        var place = math.lerp(home, there, post);
        bool isAttacked = FindAttacker() != null;
        if (BuildMines())
            CallArmy(isAttacked ? gatheringPlace : place);
        if (time > wornWalls && Strike(wave))
            return;
        if (!isAttacked && time > firstFight && OwnFighters().Count() >= leastArmy && FindGrounds() is [var ground, ..])
            March(ground);
        else if (!isAttacked && SeenEnemies().Any(unit => IsNear(in unit, place, near)))
            March(place);
        else
            Hold(place);
    }
}
