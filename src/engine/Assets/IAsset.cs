namespace Hollin;

/// <summary>
/// Something that is loaded once and shared by everyone who uses it: a config, a template, a picture. It is compared by reference, and copies of the data
/// around it refer to the same object.
/// </summary>
public interface IAsset
{
    string name { get; }
}
