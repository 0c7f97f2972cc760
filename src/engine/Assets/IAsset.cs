namespace Hollin;

/// <summary>
/// Something loaded once and shared by all who use it: a config, a template, a picture. Compares by identity, and a
/// copy of the data around it still points at the same one.
/// </summary>
public interface IAsset
{
    string name { get; }
}
