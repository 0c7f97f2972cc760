namespace Orrery.Benchmarks.Plans;

/// <summary>Lets the other come, beats him before the own hall, and strikes back at once.</summary>
sealed class Counter : Plan
{
    const float patience = 240f;
    const float strike = 25f;

    bool wasAttacked;
    float strikesUntil;

    protected override void TakeStep()
    {
        if (BuildMines())
            CallArmy(gatheringPlace);
        bool isAttacked = FindAttacker() != null;
        if ((wasAttacked && !isAttacked) || time > patience)
            strikesUntil = time + strike;
        wasAttacked = isAttacked;
        if (isAttacked || time >= strikesUntil || !March(there))
            Hold(gatheringPlace);
    }
}
