using System.Reflection;

namespace Loam.ECS.Network;

/// <summary>Writes a structure field by field, in one fixed order. The packet names the structure; only those of the table are made.</summary>
sealed class StructureSerializer : ITypeSerializer
{
    readonly Type type;
    readonly FieldInfo[] fields;

    public StructureSerializer(string name, Type type, IEnumerable<string> fields)
    {
        this.name = name;
        this.type = type;
        this.fields = [.. fields.Select(name => type.GetField(name) ?? throw new ArgumentException($"{type} has no field {name}."))];
    }

    /// <summary>How packets call it.</summary>
    public string name { get; }

    public TypeValue GetTypeValue() => TypeValue.Generic;

    public Type GetTypeSerialized() => type;

    public void Pack(Packer packer, object value)
    {
        packer.stream.Write(packer.GetMetaTypeId(this));
        foreach (var field in fields)
            packer.PackInternal(field.GetValue(value));
    }

    /// <summary>Behind the number that names the type.</summary>
    public object Unpack(Packer packer)
    {
        object value = Activator.CreateInstance(type)!;
        foreach (var field in fields)
            field.SetValue(value, ToField(field.FieldType, packer.UnpackInternal()));
        return value;
    }

    object ToField(Type wanted, object? read)
    {
        if (read != null && wanted.IsEnum && read.GetType() == Enum.GetUnderlyingType(wanted) && Enum.IsDefined(wanted, read))
            return Enum.ToObject(wanted, read);
        return wanted.IsInstanceOfType(read) ? read! : throw new PacketException($"{name} has no such {wanted.Name}.");
    }
}
