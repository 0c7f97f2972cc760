namespace Orrery.Gameplay;

public struct PerkCardCountChange : IComponentStatic
{
    public int cardsAddition;
}
