using Hollin;

namespace Loam.ECS;

public sealed partial class World
{
    /// <summary>
    /// A text that differs between machines with different floating-point results. It is calculated from a fixed rotation between two directions.
    /// </summary>
    public static string GetIEEEFloat()
    {
        var from = new float3(BitConverter.UInt32BitsToSingle(0xBF6A43E7), 0f, BitConverter.UInt32BitsToSingle(0x3ECE742D));
        var to = new float3(BitConverter.UInt32BitsToSingle(0x3F129B25), 0f, BitConverter.UInt32BitsToSingle(0x3F51DD0D));
        var turned = VecMath.RotateTowards(from, to, angleMove: 2f, magnitudeMove: 0f);
        return MathUtils.ToStringDec(turned.x) + MathUtils.ToStringDec(turned.y) + MathUtils.ToStringDec(turned.z);
    }
}
