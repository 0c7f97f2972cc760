using System.Collections;
using System.Globalization;
using System.Text.Json;

namespace Hollin;

public sealed partial class AssetReader
{
    static bool IsScalar(Type type) => type.IsPrimitive || type == typeof(string) || type == typeof(decimal);

    object? ReadScalar(Type type, DataNode node)
    {
        if (type == typeof(string))
            return node.kind == JsonValueKind.String ? node.text : ReportWrongType(type, node, "a text in quotation marks");
        if (type == typeof(bool))
            return node.kind is JsonValueKind.True or JsonValueKind.False ? node.kind == JsonValueKind.True : ReportWrongType(type, node, "true or false");
        if (type == typeof(char))
            return node.kind == JsonValueKind.String && node.text.Length == 1 ? node.text[0] : ReportWrongType(type, node, "a single character");
        if (node.kind != JsonValueKind.Number)
            return ReportWrongType(type, node, "a number");
        try
        {
            return ((IConvertible)node.text).ToType(type, CultureInfo.InvariantCulture);
        }
        catch (OverflowException)
        {
            return ReportWrongType(type, node, $"a number that a {type.Name} can hold");
        }
        catch (FormatException)
        {
            return ReportWrongType(type, node, "a whole number");
        }
    }

    object? ReadEnum(Type type, DataNode node)
    {
        if (
            node.kind == JsonValueKind.Number
            && long.TryParse(node.text, CultureInfo.InvariantCulture, out long number)
            && Enum.IsDefined(type, Enum.ToObject(type, number))
        )
            return Enum.ToObject(type, number);
        if (node.kind == JsonValueKind.Array && type.IsDefined(typeof(FlagsAttribute), false))
        {
            long flags = 0;
            foreach (var item in node.items)
                flags |= Convert.ToInt64(ReadEnum(type, item), CultureInfo.InvariantCulture);
            return Enum.ToObject(type, flags);
        }
        if (node.kind == JsonValueKind.String && Array.IndexOf(Enum.GetNames(type), node.text) >= 0)
            return Enum.Parse(type, node.text);
        Fault(node, $"{node.description} is no {type.Name}.{Spelling.Hint(node.text, Enum.GetNames(type))}");
        return Default(type);
    }

    static bool IsCollection(Type type) => type.IsArray || (type.IsGenericType && typeof(IEnumerable).IsAssignableFrom(type));

    object? ReadCollection(Type type, DataNode node)
    {
        if (type.IsArray)
            return ReadArray(type.GetElementType()!, node);
        var arguments = type.GetGenericArguments();
        if (arguments.Length == 2 && Fitting(type, typeof(Dictionary<,>), arguments) is { } mapType)
            return ReadMap(mapType, arguments[0], arguments[1], node);
        if (arguments.Length == 1 && Fitting(type, typeof(List<>), arguments) is { } listType)
        {
            var list = (IList)Activator.CreateInstance(listType)!;
            ReadElements(arguments[0], node, item => list.Add(item));
            return list;
        }
        if (arguments.Length == 1 && Fitting(type, typeof(HashSet<>), arguments) is { } setType)
        {
            var set = Activator.CreateInstance(setType)!;
            var add = setType.GetMethod(nameof(HashSet<int>.Add))!;
            ReadElements(arguments[0], node, item => add.Invoke(set, [item]));
            return set;
        }
        Fault(node, $"{type.Name} cannot be read from a file. Use an array, a List, a HashSet or a Dictionary.");
        return null;
    }

    static Type? Fitting(Type wanted, Type open, Type[] arguments)
    {
        var made = open.MakeGenericType(arguments);
        return wanted.IsAssignableFrom(made) ? made : null;
    }

    Array ReadArray(Type element, DataNode node)
    {
        var items = new List<object?>();
        ReadElements(element, node, items.Add);
        var array = Array.CreateInstance(element, items.Count);
        for (int i = 0; i < items.Count; i++)
            array.SetValue(items[i], i);
        return array;
    }

    // Lists of values with several possible types can also be written as an object, with the type's name before the fields.
    void ReadElements(Type element, DataNode node, Action<object?> add)
    {
        if (node.kind == JsonValueKind.Object && element.IsAbstract && !assets.IsLoadable(element))
        {
            foreach (var (name, value) in node.fields)
                if (TypeNamed(element, name, value) is { } type)
                {
                    var item = Read(type, value);
                    if (item is ValueType && value.kind == JsonValueKind.Object)
                        AuthoredFields.Note(item, value.fields.Select(static field => field.name));
                    add(item);
                }
            return;
        }
        if (node.kind != JsonValueKind.Array)
        {
            ReportWrongType(element, node, "a list in square brackets");
            return;
        }
        foreach (var item in node.items)
            if (Read(element, item) is { } value)
                add(value);
            else if (item.kind == JsonValueKind.Null)
                add(null);
    }

    object? ReadMap(Type mapType, Type keyType, Type valueType, DataNode node)
    {
        if (node.kind != JsonValueKind.Object)
            return ReportWrongType(mapType, node, "an object");
        var map = (IDictionary)Activator.CreateInstance(mapType)!;
        foreach (var (name, value) in node.fields)
        {
            var kind = keyType.IsPrimitive ? JsonValueKind.Number : JsonValueKind.String;
            var key = Read(keyType, DataNode.Of(kind, value.line, name));
            if (key != null && map.Contains(key))
                Fault(value, $"\"{name}\" is given twice. Remove one.");
            else if (key != null)
                map.Add(key, Read(valueType, value));
        }
        return map;
    }
}
