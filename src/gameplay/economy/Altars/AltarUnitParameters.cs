namespace Orrery.Gameplay;

/// <summary>The building improves all units of its team.</summary>
public struct AltarUnitParameters : IComponentStatic, IComponentInitializable
{
    public Item[] items;

    public readonly void Initialize(in Entity entity) => entity.Set(new AltarUnitParametersRuntime());

    public struct Item
    {
        public Type type;

        /// <summary>Share that is added: 0.25 for an increase by a quarter.</summary>
        public float percent;
    }

    public enum Type
    {
        None,
        Speed,
        Health,
        Damage,
        SightRange,
    }
}

public struct AltarUnitParametersRuntime : IStructComponent;
