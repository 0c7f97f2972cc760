namespace Orrery.Gameplay;

public struct UnitFireMinRange : IStructComponent
{
    /// <summary>Nearer targets are left alone.</summary>
    public float value;
}
