namespace Hollin.Benchmarks;

/// <summary>The benchmark takes minutes, so it runs only when somebody names it.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class OnRequestAttribute : Attribute;
