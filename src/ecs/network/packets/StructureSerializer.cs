using System.Reflection;

namespace Loam.ECS;

/// <summary>Writes the fields of a structure in a fixed order. The packet contains its name, and only registered structures are created.</summary>
class StructureSerializer : ITypeSerializer
{
    readonly Type type;
    readonly FieldInfo[] fields;

    public StructureSerializer(string name, Type type, int maxArrayLength, IEnumerable<string> fields)
    {
        this.name = name;
        this.type = type;
        this.maxArrayLength = maxArrayLength;
        this.fields = [.. fields.Select(name => type.GetField(name) ?? throw new ArgumentException($"{type} has no field {name}."))];
    }

    /// <summary>The structure's name in packets.</summary>
    public string name { get; }

    /// <summary>Longer arrays are refused. Most structures can't be sent in arrays at all.</summary>
    public int maxArrayLength { get; }

    public TypeValue GetTypeValue() => TypeValue.Generic;

    public Type GetTypeSerialized() => type;

    public void Pack(Packer packer, object value)
    {
        packer.stream.Write(packer.GetMetaTypeId(this));
        PackFields(packer, value);
    }

    /// <summary>Reads the value after the number of its type.</summary>
    public virtual object Unpack(Packer packer)
    {
        object value = Activator.CreateInstance(type)!;
        foreach (var field in fields)
            field.SetValue(value, ToField(field.FieldType, packer.UnpackInternal()));
        return value;
    }

    protected virtual void PackFields(Packer packer, object value)
    {
        foreach (var field in fields)
            packer.PackInternal(field.GetValue(value));
    }

    object ToField(Type wanted, object? read)
    {
        if (read != null && wanted.IsEnum && read.GetType() == Enum.GetUnderlyingType(wanted) && Enum.IsDefined(wanted, read))
            return Enum.ToObject(wanted, read);
        return wanted.IsInstanceOfType(read) ? read! : throw new PacketException($"{name} has no such {wanted.Name}.");
    }
}

/// <summary>A structure that is sent as a value of another type.</summary>
sealed class ConvertedSerializer<T, TSent>(string name, Func<T, TSent> pack, Func<TSent, T> unpack)
    : StructureSerializer(name, typeof(T), maxArrayLength: 0, [])
    where T : struct
{
    public override object Unpack(Packer packer) =>
        packer.UnpackInternal() is TSent sent ? unpack(sent) : throw new PacketException($"{name} has no such {typeof(TSent).Name}.");

    protected override void PackFields(Packer packer, object value) => packer.PackInternal(pack((T)value));
}

/// <summary>Arrays of structures, for those that allow it.</summary>
sealed class StructureArraySerializer(Serializers table) : ITypeSerializer
{
    // The format also has values for lists and multidimensional arrays, which are never sent.
    const byte plainArray = 1;

    public TypeValue GetTypeValue() => TypeValue.GenericList;

    public Type GetTypeSerialized() => typeof(Array);

    public void Pack(Packer packer, object value)
    {
        var values = (Array)value;
        var element = (StructureSerializer)table.Find(value.GetType().GetElementType()!);
        if (values.Length > element.maxArrayLength)
            throw new ArgumentException($"{values.Length} of {element.name} are too many for a call.");
        packer.stream.Write(values.Length);
        packer.stream.Write(plainArray);
        packer.stream.Write(packer.GetMetaTypeId(element));
        foreach (object? one in values)
            packer.PackInternal(one);
    }

    public object Unpack(Packer packer)
    {
        int count = packer.stream.Read<int>();
        byte kind = packer.stream.Read<byte>();
        var element = packer.GetMetaType(packer.stream.Read<int>());
        if (kind != plainArray || (uint)count > (uint)element.maxArrayLength)
            throw new PacketException($"It names {count} of {element.name}.");
        var values = Array.CreateInstance(element.GetTypeSerialized(), count);
        for (int i = 0; i < count; i++)
            values.SetValue(
                packer.UnpackInternal() is { } one && one.GetType() == element.GetTypeSerialized()
                    ? one
                    : throw new PacketException($"An array of {element.name} holds something else."),
                i
            );
        return values;
    }
}
