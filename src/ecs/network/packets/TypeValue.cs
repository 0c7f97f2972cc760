namespace Loam.ECS.Network;

/// <summary>What stands before each value in a packet and says how it is written.</summary>
public enum TypeValue : byte
{
    Boolean = 251,
    String = 250,
    Enum = 249,
    Byte = 248,
    SByte = 247,
    Int16 = 246,
    Int32 = 245,
    Int64 = 244,
    UInt16 = 243,
    UInt32 = 242,
    UInt64 = 241,
    Float = 240,
    Double = 239,
    ByteArray = 238,
    ObjectArray = 237,
    Generic = 229,
    HistoryEvent = 225,
    Float2 = 217,
    Float3 = 216,
    Float4 = 215,
    Tick = 204,
    RPCId = 202,
    Bounds = 198,
    Null = 190,
}
