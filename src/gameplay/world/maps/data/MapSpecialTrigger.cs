namespace Orrery.Map;

/// <summary>A package of triggers that can be placed on maps.</summary>
public sealed class MapSpecialTrigger : MapData;
