namespace Orrery.Gameplay;

public abstract class ElixirTickSystem<TAction> : ElixirActionSystem<TAction>, IAdvanceTick
    where TAction : struct, IStructComponent
{
    public void AdvanceTick(in float deltaTime) => ApplyAll();
}
