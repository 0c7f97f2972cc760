namespace Orrery.Gameplay;

public struct PlayerBuildingsCooldownsOverwrites : IStructComponent
{
    public StackArray10<float> items;
}
