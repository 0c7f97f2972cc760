namespace Orrery.Gameplay;

/// <summary>How the workshop lets a field be filled in.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class FieldAttribute(FieldType fieldType, string? caption = null, string? after = null) : Attribute
{
    public FieldType fieldType { get; } = fieldType;

    /// <summary>None for the field's own name.</summary>
    public string? caption { get; } = caption;

    /// <summary>The field that this one stands behind; empty to stand first, none for its place in the code.</summary>
    public string? after { get; } = after;
}
