namespace Cindermoor.Interop;

/// <summary>Pictures that a server provides, such as those of its news.</summary>
public static class PictureFile
{
    /// <summary>Clients don't show larger ones.</summary>
    public const int MaxBytes = 8 << 20;
}
