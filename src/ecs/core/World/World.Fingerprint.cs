using Hollin;

namespace Loam.ECS;

public sealed partial class World
{
    /// <summary>Text that differs between machines whose floating-point results differ: the outcome of a fixed turn from one direction to another.</summary>
    public static string GetIEEEFloat()
    {
        var from = new float3(BitConverter.UInt32BitsToSingle(0xBF6A43E7), 0f, BitConverter.UInt32BitsToSingle(0x3ECE742D));
        var to = new float3(BitConverter.UInt32BitsToSingle(0x3F129B25), 0f, BitConverter.UInt32BitsToSingle(0x3F51DD0D));
        var turned = RotateTowards(from, to, 2f);
        return Hex(turned.x) + Hex(turned.y) + Hex(turned.z);
    }

    /// <summary>Turns a direction by so many radians at most; its length stays.</summary>
    static float3 RotateTowards(float3 from, float3 to, float maxRadians)
    {
        var start = math.normalize(from);
        var end = math.normalize(to);
        float angle = math.acos(math.dot(start, end));
        float share = math.min(1f, maxRadians / angle);
        float whole = math.sin(angle);
        return (start * (math.sin((1f - share) * angle) / whole) + end * (math.sin(share * angle) / whole)) * from.length;
    }

    static string Hex(float value) => BitConverter.DoubleToInt64Bits(value).ToString("X");
}
