namespace Orrery.Gameplay;

public struct BulletPoint : IStructComponent
{
    /// <summary>From where the unit shoots, as its model has it: z is ahead.</summary>
    public float3 offset;
}
