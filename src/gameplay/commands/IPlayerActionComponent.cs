namespace Orrery.Gameplay;

/// <summary>A command of a player. It exists for one tick, in which its system handles it.</summary>
public interface IPlayerActionComponent : IStructComponent
{
    /// <summary>The position to which the action refers.</summary>
    float3 center { get; }

    /// <summary>False if a position is invalid, which must be checked since it comes from other machines.</summary>
    bool isValid { get; }

    // The limit is far outside any map. With larger numbers, sums and squares would become infinite in the path search.
    static bool IsValidPosition(in float3 point) => math.dot(point, point) < 1e8f;
}
