namespace Orrery.Gameplay;

/// <summary>Shown over the unit as long as it lives.</summary>
public struct PerkStatusOnSpawn : IComponentStatic
{
    /// <summary>Name of a vector icon.</summary>
    public string icon;
}
