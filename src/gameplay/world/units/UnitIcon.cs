using Hollin.Modelling;

namespace Orrery.Gameplay;

public struct UnitIcon : IComponentStatic
{
    /// <summary>The fighter's model, on the map and on its card.</summary>
    public AssetRef<ModelAsset> model;

    /// <summary>Name of a vector icon for the unit's kind of attack.</summary>
    public string attackIcon;
}
