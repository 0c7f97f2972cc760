using System.Reflection;
using System.Runtime.CompilerServices;

namespace Hollin;

/// <summary>The members of a type that a content file can set: public fields, and properties with a public setter.</summary>
sealed class DataMembers
{
    static readonly Dictionary<Type, DataMembers> known = [];

    readonly Dictionary<string, Member> byName = new(StringComparer.OrdinalIgnoreCase);

    public IReadOnlyCollection<Member> all => byName.Values;
    public IEnumerable<string> names => byName.Values.Select(m => m.name);

    public static DataMembers Of(Type type)
    {
        lock (known)
        {
            if (!known.TryGetValue(type, out var members))
                known[type] = members = new DataMembers(type);
            return members;
        }
    }

    DataMembers(Type type)
    {
        // Starts with the base class, so that a member that hides another one wins.
        var chain = new Stack<Type>();
        for (var at = type; at != null && at != typeof(object); at = at.BaseType)
            chain.Push(at);
        const BindingFlags own = BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly;
        foreach (var at in chain)
        {
            foreach (var field in at.GetFields(own))
                if (!field.IsInitOnly && !field.IsDefined(typeof(NotAuthoredAttribute)))
                    byName[field.Name] = new Member(field.Name, field.FieldType, IsRequired(field), field.GetValue, field.SetValue);
            foreach (var property in at.GetProperties(own))
                if (
                    property.GetMethod is { IsPublic: true }
                    && property.SetMethod is { IsPublic: true }
                    && property.GetIndexParameters().Length == 0
                    && !property.IsDefined(typeof(NotAuthoredAttribute))
                )
                    byName[property.Name] = new Member(property.Name, property.PropertyType, IsRequired(property), property.GetValue, property.SetValue);
        }
    }

    public Member? Find(string name) => byName.GetValueOrDefault(name);

    static bool IsRequired(MemberInfo member) => member.IsDefined(typeof(RequiredMemberAttribute));

    public sealed record Member(string name, Type type, bool isRequired, Func<object?, object?> get, Action<object?, object?> set);
}
