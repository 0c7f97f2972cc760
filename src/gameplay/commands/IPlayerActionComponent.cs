namespace Orrery.Gameplay;

/// <summary>A command of a player; its system consumes it in the tick in which it appears.</summary>
public interface IPlayerActionComponent : IStructComponent
{
    /// <summary>The point that the action is about.</summary>
    float3 center { get; }

    /// <summary>False for places that are no places: they come from other machines.</summary>
    bool isValid { get; }

    // Far beyond any map; sums and squares of greater numbers would end as infinity in the path search.
    static bool IsPlace(in float3 point) => math.dot(point, point) < 1e8f;
}
