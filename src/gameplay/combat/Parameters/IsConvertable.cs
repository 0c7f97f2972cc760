namespace Orrery.Gameplay;

/// <summary>The buildings that the building menu offers here.</summary>
public struct IsConvertable : IStructComponent
{
    public Item[] to;

    public struct Item
    {
        public ConvertMode convertMode;
        public int unitType;
    }
}

public enum ConvertMode
{
    Build,
    Upgrade,
    Convert,
}
