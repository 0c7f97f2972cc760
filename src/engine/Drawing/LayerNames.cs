namespace Hollin;

/// <summary>Names for <see cref="Sceneprop.layer"/>: "Ranges", "Arrows". Objects without a choice lie on "Default".</summary>
public sealed class LayerNames
{
    const int most = 32;

    readonly List<string> names = ["Default"];

    /// <summary>The layer's number. A new name takes the next free one.</summary>
    public int this[string name]
    {
        get
        {
            int found = names.IndexOf(name);
            if (found >= 0)
                return found;
            if (names.Count == most)
                throw new InvalidOperationException($"There is no room for layer \"{name}\": {most} names are taken.");
            names.Add(name);
            return names.Count - 1;
        }
    }
}
