namespace Loam.ECS;

sealed class HistoryEventSerializer : ITypeSerializer
{
    public TypeValue GetTypeValue() => TypeValue.HistoryEvent;

    public Type GetTypeSerialized() => typeof(HistoryEvent);

    public void Pack(Packer packer, object value)
    {
        var (call, stream) = ((HistoryEvent)value, packer.stream);
        stream.Write(call.tick.v);
        stream.Write(call.order);
        stream.Write(call.rpcId);
        stream.Write(call.localOrder);
        stream.Write(call.objId);
        stream.Write(call.groupId);
        stream.Write(call.storeInHistory ? (byte)1 : (byte)0);
        ObjectArraySerializer.Write(packer, call.parameters);
    }

    public object Unpack(Packer packer) => ReadHeader(packer.stream) with { parameters = ObjectArraySerializer.Read(packer) };

    public static HistoryEvent ReadHeader(SerializerStream stream) =>
        new()
        {
            tick = stream.Read<long>(),
            order = stream.Read<int>(),
            rpcId = stream.Read<int>(),
            localOrder = stream.Read<int>(),
            objId = stream.Read<int>(),
            groupId = stream.Read<int>(),
            storeInHistory = stream.Read<byte>() == 1,
        };
}

sealed class ObjectArraySerializer : ITypeSerializer
{
    public TypeValue GetTypeValue() => TypeValue.ObjectArray;

    public Type GetTypeSerialized() => typeof(object[]);

    public void Pack(Packer packer, object value) => Write(packer, (object?[])value);

    public object Unpack(Packer packer) => Read(packer) ?? throw new PacketException("A list in it is missing.");

    public static void Write(Packer packer, object?[]? values)
    {
        packer.stream.Write(values == null ? TypeValue.Null : TypeValue.ObjectArray);
        if (values == null)
            return;
        packer.stream.Write(values.Length);
        foreach (object? value in values)
            packer.PackInternal(value);
    }

    public static object?[]? Read(Packer packer)
    {
        switch (packer.stream.Read<TypeValue>())
        {
            case TypeValue.Null:
                return null;
            case TypeValue.ObjectArray:
                break;
            default:
                throw new PacketException("A list in it does not begin as one.");
        }
        int count = packer.stream.Read<int>();
        // Each value takes at least one byte.
        if ((uint)count > (uint)packer.stream.left)
            throw new PacketException($"It names {count} values.");
        var values = new object?[count];
        for (int i = 0; i < count; i++)
            values[i] = packer.UnpackInternal();
        return values;
    }
}
