namespace Orrery.Gameplay;

public struct NavMeshAgentPath : IStructComponent
{
    public int currentPathCornerIndex;
    public byte hasCurrentTarget;
    public float3 currentTarget;
    public float remainingDistance;
}
