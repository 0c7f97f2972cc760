namespace Hollin;

/// <summary>Names for <see cref="Sceneprop.layer"/>, such as "Ranges" and "Arrows". The default layer is "Default".</summary>
public sealed class LayerNames
{
    const int maxLayers = 32;

    readonly List<string> names = ["Default"];

    /// <summary>The number of the layer. A new name gets the next free one.</summary>
    public int this[string name]
    {
        get
        {
            int found = names.IndexOf(name);
            if (found >= 0)
                return found;
            if (names.Count == maxLayers)
                throw new InvalidOperationException($"There is no room for layer \"{name}\": {maxLayers} names are taken.");
            names.Add(name);
            return names.Count - 1;
        }
    }
}
