using System.Reflection;
using System.Runtime.CompilerServices;
using Orrery.Gameplay;
using Owned = Loam.ECS.Collections.LowLevel;

namespace Orrery.Tests;

/// <summary>
/// Components that own lists and tables in the state's memory free, hand over and copy them field by field. A line that is
/// forgotten there leaks, or lets two entities share a list.
/// </summary>
public sealed unsafe class StateMemoryTests
{
    const int number = 3;

    static readonly HashSet<Type> collections = [typeof(Owned.List<>), typeof(Owned.Dictionary<,>), typeof(Owned.MemArrayAllocator<>)];

    [Fact]
    public void ComponentsFreeAndCopyEverythingTheyOwn()
    {
        ComponentsInitializer.InitTypeId();
        var faults = new List<string>();
        int checkedTypes = 0;
        for (int id = 0; id < ComponentTypesRegistry.count; id++)
        {
            var component = ComponentTypesRegistry.Get(id);
            if (component.isManaged || component.type.Assembly != typeof(ComponentsInitializer).Assembly || !Owns(component.type))
                continue;
            checkedTypes++;
            // The fog's own data lives as long as the battle.
            if (component.isDisposable)
                faults.AddRange(
                    (IEnumerable<string>)
                        GetType().GetMethod(nameof(Check), BindingFlags.NonPublic | BindingFlags.Static)!.MakeGenericMethod(component.type).Invoke(null, null)!
                );
            else if (component.type != typeof(FowDataSystem))
                faults.Add($"{component} owns memory and is no IComponentDisposable.");
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.True(checkedTypes > 10);
    }

    static List<string> Check<T>()
        where T : unmanaged, IComponentDisposable<T>
    {
        var faults = new List<string>();
        var memory = MemoryAllocator.Create(64 * 1024);
        var value = (T)Fill(typeof(T), ref memory);
        int owned = CountBlocks(in memory);
        T copy = default,
            heir = default;
        copy.CopyFrom(ref memory, in value);
        Expect(owned * 2, "CopyFrom shares or forgets a list.");
        heir.ReplaceWith(ref memory, in copy);
        Expect(owned * 2, "ReplaceWith copies or loses a list.");
        CompareNumbers(typeof(T), value, copy, $"{typeof(T).Name}.CopyFrom", faults);
        CompareNumbers(typeof(T), value, heir, $"{typeof(T).Name}.ReplaceWith", faults);
        heir.OnDispose(ref memory);
        Expect(owned, "ReplaceWith or OnDispose forgets a list.");
        value.OnDispose(ref memory);
        Expect(0, "OnDispose forgets a list.");
        memory.Dispose();
        return faults;

        void Expect(int blocks, string fault)
        {
            if (CountBlocks(in memory) != blocks)
                faults.Add($"{typeof(T).Name}: {fault}");
        }
    }

    static bool Owns(Type type) =>
        type.IsValueType && !type.IsPrimitive && !type.IsEnum && (IsCollection(type) || FieldsOf(type).Any(static field => Owns(field.FieldType)));

    static bool IsCollection(Type type) => type.IsGenericType && collections.Contains(type.GetGenericTypeDefinition());

    static FieldInfo[] FieldsOf(Type type) => type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);

    /// <summary>A value whose lists have room and whose numbers are not zero.</summary>
    static object Fill(Type type, ref MemoryAllocator memory)
    {
        if (IsCollection(type))
        {
            var constructor = type.GetConstructors()
                .First(static one => one.GetParameters() is [var first, var second, ..] && first.ParameterType.IsByRef && second.ParameterType == typeof(int));
            object?[] arguments = [memory, 4, .. constructor.GetParameters()[2..].Select(static parameter => parameter.DefaultValue)];
            object collection = constructor.Invoke(arguments);
            memory = (MemoryAllocator)arguments[0]!;
            return collection;
        }
        if (type.IsEnum)
            return Enum.ToObject(type, number);
        if (type == typeof(bool))
            return true;
        if (type.IsPrimitive)
            return Convert.ChangeType(number, type);
        object value = RuntimeHelpers.GetUninitializedObject(type);
        foreach (var field in FieldsOf(type))
            field.SetValue(value, Fill(field.FieldType, ref memory));
        return value;
    }

    static void CompareNumbers(Type type, object a, object b, string name, List<string> faults)
    {
        if (type.IsPrimitive || type.IsEnum)
        {
            if (!a.Equals(b))
                faults.Add($"{name} forgets a number.");
            return;
        }
        if (!IsCollection(type))
            foreach (var field in FieldsOf(type))
                CompareNumbers(field.FieldType, field.GetValue(a)!, field.GetValue(b)!, $"{name}: {field.Name}", faults);
    }

    static int CountBlocks(in MemoryAllocator memory)
    {
        int count = 0;
        for (uint zone = 0; zone < memory.zonesCount; zone++)
        for (uint at = MemoryAllocator.ZONE_HEADER_OFFSET; at != uint.MaxValue; )
        {
            var block = (MemoryAllocator.BlockHeader*)(memory.zones[zone]->data + at);
            count += block->freeIndex == uint.MaxValue ? 1 : 0;
            at = block->next;
        }
        return count;
    }
}
