namespace Hollin;

/// <summary>Marks a public field or property that files can't set, because it is filled at run time.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotAuthoredAttribute : Attribute;
