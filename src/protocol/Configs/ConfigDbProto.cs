namespace Cindermoor.Interop;

public sealed partial class ConfigDbProto
{
    /// <summary>
    /// Clients refuse more. The game's own has 24 kB. Anybody can run a server, and the game compares all entries of some lists with each other.
    /// </summary>
    public const int MaxBytes = 256 << 10;
}
