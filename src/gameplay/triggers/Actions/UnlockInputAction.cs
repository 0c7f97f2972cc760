namespace Orrery.Gameplay.Actions;

public sealed class UnlockInputAction() : InputRule(allow: true)
{
    public override string caption => "Unlock Input Action";
}
