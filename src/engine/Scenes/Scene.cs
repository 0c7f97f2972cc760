namespace Hollin;

/// <summary>A set of objects that are loaded and destroyed together.</summary>
public sealed class Scene
{
    internal bool isFilling,
        isUnloaded;

    internal Scene(string name) => this.name = name;

    public string name { get; }
    public PropList roots { get; } = new();
}
