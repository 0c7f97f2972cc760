namespace Hollin;

/// <summary>
/// A template for scene objects. Each instance is built by the same code, so instances share nothing unless that code does. Compared by reference, like
/// every asset.
/// </summary>
public sealed class Tessform(string name, Action<Sceneprop> build) : IAsset
{
    Sceneprop? pattern;

    public string name { get; } = name;

    /// <summary>An object outside of all scenes whose scripts never run, for reading the template's values.</summary>
    public Sceneprop prototype
    {
        get
        {
            if (pattern == null)
            {
                pattern = new Sceneprop(name, parent: null, world: null, asleep: true);
                build(pattern);
            }
            return pattern;
        }
    }

    /// <summary>Creates an object with the template's name. Its scripts start when the whole object is built.</summary>
    public Sceneprop Instantiate(Sceneprop? parent = null) => Instantiate(float3.zero, quaternion.identity, parent);

    /// <inheritdoc cref="Instantiate(Sceneprop?)"/>
    public Sceneprop Instantiate(float3 position, quaternion rotation, Sceneprop? parent = null)
    {
        var prop = new Sceneprop(name, parent, Engine.current.scenes, asleep: true);
        try
        {
            build(prop);
        }
        catch
        {
            prop.DestroyNow();
            throw;
        }
        prop.SetPositionAndRotation(position, rotation);
        prop.WakeTree();
        return prop;
    }
}
