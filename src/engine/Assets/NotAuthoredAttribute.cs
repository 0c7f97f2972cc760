namespace Hollin;

/// <summary>Keeps a public field or property out of the authored files: it is filled at run time.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotAuthoredAttribute : Attribute;
