namespace Orrery.Meta;

/// <summary>A skin that the player owns.</summary>
public sealed class CardSkin(Interop.CardSkin data) : IEquatable<CardSkin>
{
    public Interop.CardSkin data { get; } = data;

    /// <summary>None when the configuration doesn't know the skin.</summary>
    public UnitSkinConfigProto? skinConfig { get; } = ServerConfigs.units?.UnitSkins.FirstOrDefault(config => config.SkinId == data.SkinId);

    /// <summary>A skin fits all rarities of its unit.</summary>
    public bool FitsUnit(int unitId) => unitId % 1000 == data.TypeId % 1000;

    public bool Equals(CardSkin? other) => other is not null && other.data.Id == data.Id;

    public override bool Equals(object? other) => Equals(other as CardSkin);

    public override int GetHashCode() => data.Id.GetHashCode();
}
