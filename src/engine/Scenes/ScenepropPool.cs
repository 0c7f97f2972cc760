namespace Hollin;

/// <summary>
/// Instances of one template that are used again and again. A returned object sleeps in its scene and may go with it;
/// its scripts see OnDisabled and OnEnabled.
/// </summary>
public sealed class ScenepropPool(Tessform template)
{
    readonly Stack<Sceneprop> asleep = [];

    public Sceneprop Take(float3 position, quaternion rotation, Sceneprop? parent = null)
    {
        while (asleep.TryPop(out var prop))
        {
            if (prop.isDestroyed)
                continue;
            prop.SetParent(parent, keepWorldPlace: false);
            prop.SetPlace(position, rotation);
            prop.SetActive(true);
            return prop;
        }
        return template.Instantiate(position, rotation, parent);
    }

    public void Return(Sceneprop prop)
    {
        if (prop.isDestroyed || asleep.Contains(prop))
            return;
        prop.SetActive(false);
        prop.SetParent(null, keepWorldPlace: false);
        asleep.Push(prop);
    }

    /// <summary>Destroys those that sleep.</summary>
    public void Clear()
    {
        while (asleep.TryPop(out var prop))
            prop.DestroyNow();
    }
}
