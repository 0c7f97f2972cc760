using System.Collections;
using System.Reflection;

namespace Loam.ECS;

public static class ReflectionEx
{
    /// <summary>All public fields in the order of their declaration, then all public properties.</summary>
    public static MemberInfo[] GetFieldsAndProperties(Type type) =>
        [
            .. type.GetFields(BindingFlags.Instance | BindingFlags.Public).OrderBy(static field => field.MetadataToken),
            .. type.GetProperties(BindingFlags.Instance | BindingFlags.Public)
                .Where(static property => property.GetIndexParameters().Length == 0)
                .OrderBy(static property => property.MetadataToken),
        ];

    public static object? GetValue(MemberInfo member, object target) =>
        member switch
        {
            FieldInfo field => field.GetValue(target),
            PropertyInfo property => property.GetValue(target),
            _ => throw new ArgumentException("member must be either PropertyInfo or FieldInfo", nameof(member)),
        };

    public static void SetValue(MemberInfo member, object target, object? value)
    {
        if (member is FieldInfo field)
            field.SetValue(target, value);
        else if (member is PropertyInfo property)
            property.SetValue(target, value);
        else
            throw new ArgumentException("destinationMember must be either PropertyInfo or FieldInfo", nameof(member));
    }

    /// <summary>
    /// Copies the object and its members, or a list of such objects. The values of the members are shared. A member with the name "parent" keeps its
    /// default value.
    /// </summary>
    public static T? DeepClone<T>(T? obj) => (T?)Clone(obj);

    static object? Clone(object? source)
    {
        if (source is null or string || source.GetType().IsPrimitive)
            return source;
        var type = source.GetType();
        if (source is Array array)
        {
            var copies = Array.CreateInstance(type.GetElementType()!, array.Length);
            for (int i = 0; i < copies.Length; i++)
                copies.SetValue(Clone(array.GetValue(i)), i);
            return copies;
        }
        if (source is IList list)
        {
            var copies = (IList)Activator.CreateInstance(type, list.Count)!;
            foreach (var item in list)
                copies.Add(Clone(item));
            return copies;
        }
        return CloneMembers(source, type);
    }

    static object CloneMembers(object source, Type type)
    {
        var copy = Activator.CreateInstance(type)!;
        foreach (var member in GetFieldsAndProperties(type))
            if (member.Name != "parent" && member is not PropertyInfo { CanWrite: false } && GetValue(member, source) is { } value)
                SetValue(member, copy, value);
        return copy;
    }
}
