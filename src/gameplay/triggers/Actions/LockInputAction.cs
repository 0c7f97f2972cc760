namespace Orrery.Gameplay.Actions;

public sealed class LockInputAction() : InputRule(allow: false)
{
    public override string caption => "Lock Input Action";
}
