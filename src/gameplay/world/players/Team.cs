namespace Orrery.Gameplay;

public struct Team : IStructComponent
{
    /// <summary>Players of the same team share their sight and can't damage each other.</summary>
    public uint id;
}
