using System.Collections;
using System.Reflection;

namespace Hollin;

/// <summary>Copies content data. Lists and records are copied; assets, strings and delegates are shared.</summary>
public static class DeepCopy
{
    static readonly Func<object, object> shallow = typeof(object)
        .GetMethod("MemberwiseClone", BindingFlags.Instance | BindingFlags.NonPublic)!
        .CreateDelegate<Func<object, object>>();
    static readonly Dictionary<Type, FieldInfo[]> fieldsWithReferences = [];

    public static T Of<T>(T data) => (T)Copy(data, new Dictionary<object, object>(ReferenceEqualityComparer.Instance))!;

    /// <summary>Copies the content of an object into another one of the same type, so that everyone who refers to it sees the new content.</summary>
    public static void Into<T>(T source, T target)
        where T : class
    {
        object copy = OfContents(source);
        for (var at = source.GetType(); at != null && at != typeof(object); at = at.BaseType)
            foreach (var field in at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                field.SetValue(target, field.GetValue(copy));
    }

    /// <summary>Copies the object even if it is an asset itself.</summary>
    internal static object OfContents(object source) => CopyFields(source, new Dictionary<object, object>(ReferenceEqualityComparer.Instance));

    static object? Copy(object? source, Dictionary<object, object> done)
    {
        if (source is null or string or IAsset or Delegate or Type || source.GetType().IsPrimitive)
            return source;
        if (done.TryGetValue(source, out var copy))
            return copy;
        return source switch
        {
            Array array => CopyArray(array, done),
            IDictionary map => CopyMap(map, done),
            IList list => CopyList(list, done),
            _ when IsSet(source.GetType()) => CopySet((IEnumerable)source, done),
            _ => CopyFields(source, done),
        };
    }

    static Array CopyArray(Array source, Dictionary<object, object> done)
    {
        var copy = (Array)source.Clone();
        done[source] = copy;
        if (source.Rank == 1 && MayRefer(source.GetType().GetElementType()!))
            for (int i = 0; i < copy.Length; i++)
                copy.SetValue(Copy(copy.GetValue(i), done), i);
        return copy;
    }

    static object CopyList(IList source, Dictionary<object, object> done)
    {
        var copy = (IList)Activator.CreateInstance(source.GetType())!;
        done[source] = copy;
        foreach (var item in source)
            copy.Add(Copy(item, done));
        return copy;
    }

    static object CopyMap(IDictionary source, Dictionary<object, object> done)
    {
        var copy = (IDictionary)EmptyLike(source);
        done[source] = copy;
        foreach (DictionaryEntry entry in source)
            copy.Add(Copy(entry.Key, done)!, Copy(entry.Value, done));
        return copy;
    }

    // Dictionaries and sets keep their comparer.
    static object EmptyLike(object source)
    {
        var type = source.GetType();
        return type.GetProperty("Comparer")?.GetValue(source) is { } comparer ? Activator.CreateInstance(type, comparer)! : Activator.CreateInstance(type)!;
    }

    static bool IsSet(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(HashSet<>);

    static object CopySet(IEnumerable source, Dictionary<object, object> done)
    {
        var type = source.GetType();
        var copy = EmptyLike(source);
        done[source] = copy;
        var add = type.GetMethod(nameof(HashSet<int>.Add))!;
        foreach (var item in source)
            add.Invoke(copy, [Copy(item, done)]);
        return copy;
    }

    static object CopyFields(object source, Dictionary<object, object> done)
    {
        var copy = shallow(source);
        if (!source.GetType().IsValueType)
            done[source] = copy;
        foreach (var field in FieldsWithReferences(source.GetType()))
            field.SetValue(copy, Copy(field.GetValue(copy), done));
        return copy;
    }

    static FieldInfo[] FieldsWithReferences(Type type)
    {
        lock (fieldsWithReferences)
        {
            if (fieldsWithReferences.TryGetValue(type, out var known))
                return known;
            var found = new List<FieldInfo>();
            for (var at = type; at != null && at != typeof(object); at = at.BaseType)
                found.AddRange(
                    at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                        .Where(f => MayRefer(f.FieldType))
                );
            return fieldsWithReferences[type] = [.. found];
        }
    }

    static bool MayRefer(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type.IsPointer || type == typeof(string))
            return false;
        return !type.IsValueType || type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).Any(f => MayRefer(f.FieldType));
    }
}
