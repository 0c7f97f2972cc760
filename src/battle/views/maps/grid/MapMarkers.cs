namespace Orrery.Views;

/// <summary>Marks a building that a map places, for maps that are built out of objects.</summary>
public sealed class MapBuilding : Scenescript
{
    public GDUnitType unitType;
    public Player player;

    /// <summary>The building that it leaves when it falls.</summary>
    public GDUnitType unitTypeDestroyed;

    /// <summary>Mana in a mine.</summary>
    public int resourceValue;
}

/// <summary>Marks a place where boxes with mana drop.</summary>
public sealed class DropResourceZone : Scenescript
{
    /// <inheritdoc cref="MapData.DropZone.range"/>
    public float range;

    /// <inheritdoc cref="MapData.DropZone.fromToTime"/>
    public float2 fromToTime;

    /// <inheritdoc cref="MapData.DropZone.fromToValue"/>
    public int2 fromToValue;
}
