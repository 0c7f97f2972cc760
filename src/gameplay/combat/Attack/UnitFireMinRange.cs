namespace Orrery.Gameplay;

public struct UnitFireMinRange : IStructComponent
{
    /// <summary>The unit doesn't attack targets that are closer than this.</summary>
    public float value;
}
