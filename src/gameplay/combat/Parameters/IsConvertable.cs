namespace Orrery.Gameplay;

/// <summary>What the building menu offers.</summary>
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
