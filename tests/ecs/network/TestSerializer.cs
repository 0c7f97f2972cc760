namespace Loam.ECS.Tests.Network;

/// <summary>Writes calls whose parameters are plain numbers or bytes.</summary>
sealed class TestSerializer : ISerializer
{
    const byte bytesCode = 99;

    public byte[] Serialize(in HistoryEvent historyEvent)
    {
        var stream = new MemoryStream();
        var writer = new BinaryWriter(stream);
        writer.Write(historyEvent.tick.v);
        foreach (int number in new[] { historyEvent.order, historyEvent.rpcId, historyEvent.localOrder, historyEvent.objId, historyEvent.groupId })
            writer.Write(number);
        writer.Write(historyEvent.storeInHistory);
        writer.Write((byte)historyEvent.parameters!.Length);
        foreach (object? parameter in historyEvent.parameters)
            Write(writer, parameter!);
        return stream.ToArray();
    }

    public HistoryEvent Deserialize(byte[] bytes)
    {
        var reader = new BinaryReader(new MemoryStream(bytes));
        var read = new HistoryEvent
        {
            tick = reader.ReadInt64(),
            order = reader.ReadInt32(),
            rpcId = reader.ReadInt32(),
            localOrder = reader.ReadInt32(),
            objId = reader.ReadInt32(),
            groupId = reader.ReadInt32(),
            storeInHistory = reader.ReadBoolean(),
            parameters = new object?[reader.ReadByte()],
        };
        for (int i = 0; i < read.parameters.Length; i++)
            read.parameters[i] = Read(reader);
        return read;
    }

    static void Write(BinaryWriter writer, object parameter)
    {
        writer.Write(parameter is byte[] ? bytesCode : (byte)Type.GetTypeCode(parameter.GetType()));
        switch (parameter)
        {
            case byte[] bytes:
                writer.Write(bytes.Length);
                writer.Write(bytes);
                break;
            case int number:
                writer.Write(number);
                break;
            case float number:
                writer.Write(number);
                break;
            case double number:
                writer.Write(number);
                break;
            case bool flag:
                writer.Write(flag);
                break;
            case Tick tick:
                writer.Write(tick.v);
                break;
            default:
                throw new ArgumentException($"{parameter} cannot be sent.");
        }
    }

    static object Read(BinaryReader reader) =>
        (TypeCode)reader.ReadByte() switch
        {
            TypeCode.Int32 => reader.ReadInt32(),
            TypeCode.Single => reader.ReadSingle(),
            TypeCode.Double => reader.ReadDouble(),
            TypeCode.Boolean => reader.ReadBoolean(),
            (TypeCode)bytesCode => reader.ReadBytes(reader.ReadInt32()),
            _ => new Tick(reader.ReadInt64()),
        };
}
