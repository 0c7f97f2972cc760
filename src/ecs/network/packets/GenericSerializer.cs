using System.Reflection;

namespace Loam.ECS;

/// <summary>Writes the fields of a structure in a fixed order. The packet contains its name, and only registered structures are created.</summary>
class GenericSerializer : ITypeSerializer
{
    readonly Type type;
    readonly FieldInfo[] fields;

    public GenericSerializer(string name, Type type, int maxArrayLength, IEnumerable<string> fields)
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
    : GenericSerializer(name, typeof(T), maxArrayLength: 0, [])
    where T : struct
{
    public override object Unpack(Packer packer) =>
        packer.UnpackInternal() is TSent sent ? unpack(sent) : throw new PacketException($"{name} has no such {typeof(TSent).Name}.");

    protected override void PackFields(Packer packer, object value) => packer.PackInternal(pack((T)value));
}
