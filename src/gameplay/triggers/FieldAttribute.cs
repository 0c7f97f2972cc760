namespace Orrery.Gameplay;

/// <summary>Describes how the workshop displays a field for editing.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class FieldAttribute(FieldType fieldType, string? caption = null, string? after = null) : Attribute
{
    public FieldType fieldType { get; } = fieldType;

    /// <summary>Null for the field's own name.</summary>
    public string? caption { get; } = caption;

    /// <summary>The field after which this one is displayed. Empty for the first position, null for the order in the code.</summary>
    public string? after { get; } = after;
}
