namespace Orrery.Gameplay;

/// <summary>Lets an elixir affect units that were on the map before its player chose it.</summary>
public sealed class NotifyPrespawnedUnitsSystem : SystemBase, IAdvanceTick
{
    Filter players,
        units;

    public override void OnConstruct()
    {
        players = Filter.Create("Filter-NotifyPrespawnedUnitsSystem-Players").With<PlayerGotElixir>().Push();
        units = Filter.Create("Filter-NotifyPrespawnedUnitsSystem-AllUnits").With<IsInitialUnit>().Push();
    }

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var player in players)
        foreach (var unit in units)
            if (UnitUtils.GetOwner(in unit) == player)
                unit.Set(new IsPrespawnedUnit(), ComponentLifetime.NotifyAllSystems);
    }
}
