using Hollin.Modelling;
using Loam.ECS;

namespace Orrery.Gameplay;

public struct UnitIcon : IComponentStatic
{
    /// <summary>The model whose portrait stands on the card.</summary>
    public AssetRef<ModelAsset> icon;

    /// <summary>Name of a vector icon for its way to attack.</summary>
    public string attackIcon;
}
