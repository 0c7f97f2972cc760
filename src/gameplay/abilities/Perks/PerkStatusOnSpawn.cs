namespace Orrery.Gameplay;

/// <summary>An icon that is shown over the unit as long as it lives.</summary>
public struct PerkStatusOnSpawn : IComponentStatic
{
    /// <summary>Name of a vector icon.</summary>
    public string icon;
}
