namespace Orrery.Gameplay;

public struct PerkLink : IStructComponent
{
    public ConfigId<DataConfig> perk;
}
