using System.Diagnostics.CodeAnalysis;

namespace Hollin;

public static class SceneObjectExtensions
{
    /// <summary>False for null and for destroyed objects. Use it wherever a reference can outlive its object.</summary>
    public static bool IsAlive([NotNullWhen(true)] this Sceneprop? prop) => prop is { isDestroyed: false };

    /// <inheritdoc cref="IsAlive(Sceneprop?)"/>
    public static bool IsAlive([NotNullWhen(true)] this Scenescript? script) => script is { isDestroyed: false };
}
