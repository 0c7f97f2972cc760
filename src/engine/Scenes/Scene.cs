namespace Hollin;

/// <summary>A set of objects that are loaded and destroyed together.</summary>
public sealed class Scene
{
    internal readonly List<Sceneprop> rootList = [];

    internal Scene(string name) => this.name = name;

    public string name { get; }
    public IReadOnlyList<Sceneprop> roots => rootList;
}
