namespace Orrery.Gameplay;

public struct Team : IStructComponent
{
    /// <summary>Players of one team share their sight, and can't hurt each other.</summary>
    public uint id;
}
