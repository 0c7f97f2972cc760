namespace Orrery.Gameplay;

public struct Team : IStructComponent
{
    /// <summary>Players of one team share sight and hurt each other never.</summary>
    public uint id;
}
