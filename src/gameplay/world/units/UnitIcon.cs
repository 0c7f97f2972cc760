using Hollin.Modelling;

namespace Orrery.Gameplay;

public struct UnitIcon : IComponentStatic
{
    /// <summary>The fighter's figure, on the field and in the portrait on the card.</summary>
    public AssetRef<ModelAsset> model;

    /// <summary>Name of a vector icon for its way to attack.</summary>
    public string attackIcon;
}
