using Loam.ECS;

namespace Orrery.Gameplay.Common.Utils;

public static partial class AttackUnitUtils
{
    public static float3 GetSpawnPoint(in Entity building, Constraint constraints, float3 targetPos) => building.GetPosition();
}
