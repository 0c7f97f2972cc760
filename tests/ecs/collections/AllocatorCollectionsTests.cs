using CsCheck;
using Loam.ECS.Collections;
using Xunit;
using Allocated = Loam.ECS.Collections.LowLevel;

namespace Loam.ECS.Tests;

/// <summary>Applies random changes to a collection and to .NET's own. Half-way, the allocator is copied, and the copy continues.</summary>
public sealed class AllocatorCollectionsTests
{
    static readonly Gen<(int kind, int value)[]> steps = Gen.Select(Gen.Int[0, 9], Gen.Int[0, 60]).Array[0, 400];

    static void Run(Action<MemoryAllocator[], (int kind, int value)> step, Action<MemoryAllocator[]> check, Action reset) =>
        steps.Sample(
            all =>
            {
                reset();
                var allocators = new MemoryAllocator[1];
                allocators[0].Initialize(1, 1000, NativeKind.Persistent, ignoreSizeRestrictions: true);
                for (int i = 0; i < all.Length; i++)
                {
                    if (i == all.Length / 2)
                    {
                        MemoryAllocator copy = default;
                        copy.CopyFrom(allocators[0]);
                        allocators[0].Dispose();
                        allocators[0] = copy;
                    }
                    step(allocators, all[i]);
                }
                check(allocators);
                allocators[0].Dispose();
            },
            iter: 300,
            threads: 1
        );

    [Fact]
    public void ListBehavesLikeAList()
    {
        Allocated.List<int> list = default;
        List<int> model = [];
        Run(
            (allocators, step) =>
            {
                ref var allocator = ref allocators[0];
                int index = model.Count == 0 ? 0 : step.value % model.Count;
                switch (step.kind)
                {
                    case 0:
                        Assert.Equal(model.Count > 0, list.RemoveAt(ref allocator, index));
                        if (model.Count > 0)
                            model.RemoveAt(index);
                        break;
                    case 1 when model.Count > 0:
                        list.RemoveAtFast(ref allocator, index);
                        model[index] = model[^1];
                        model.RemoveAt(model.Count - 1);
                        break;
                    case 2:
                        Assert.Equal(model.Remove(step.value), list.Remove(ref allocator, step.value));
                        break;
                    case 3 when model.Count is > 0 and < 500:
                        list.AddRange(ref allocator, in list);
                        model.AddRange(model.ToArray());
                        break;
                    case 4:
                        Assert.Equal(step.value > model.Count, list.Resize(ref allocator, step.value));
                        model.AddRange(new int[Math.Max(0, step.value - model.Count)]);
                        break;
                    case 5 when step.value > 50:
                        list.Clear();
                        model.Clear();
                        break;
                    default:
                        list.Add(ref allocator, step.value);
                        model.Add(step.value);
                        break;
                }
            },
            allocators => Assert.Equal(model, list.AsSpan(in allocators[0]).ToArray()),
            () => (list, model) = (default, [])
        );
    }

    [Fact]
    public void SetBehavesLikeASet()
    {
        Allocated.HashSet<int> set = default;
        HashSet<int> model = [];
        Run(
            (allocators, step) =>
            {
                ref var allocator = ref allocators[0];
                if (step is (0, > 55))
                {
                    set.Clear(ref allocator);
                    model.Clear();
                }
                else if (step.kind < 5)
                    Assert.Equal(model.Remove(step.value), set.Remove(ref allocator, step.value));
                else
                    Assert.Equal(model.Add(step.value), set.Add(ref allocator, step.value));
                Assert.Equal(model.Contains(step.value / 2), set.Contains(ref allocator, step.value / 2));
            },
            allocators =>
            {
                List<int> members = [];
                foreach (int member in set.GetEnumerator(ref allocators[0]))
                    members.Add(member);
                Assert.Equal(model.Order(), members.Order());
            },
            () => (set, model) = (default, [])
        );
    }

    [Fact]
    public void DictionariesBehaveLikeADictionary()
    {
        Allocated.Dictionary<int, int> dictionary = default;
        DictionaryCopyable<int, int> copyable = new();
        Dictionary<int, int> model = [];
        Run(
            (allocators, step) =>
            {
                ref var allocator = ref allocators[0];
                int key = step.value;
                if (step.kind < 4)
                {
                    bool removed = model.Remove(key);
                    Assert.Equal(removed, dictionary.Remove(ref allocator, key));
                    Assert.Equal(removed, copyable.Remove(key));
                }
                else if (step.kind == 4)
                {
                    var copy = new DictionaryCopyable<int, int>();
                    copy.CopyFrom(copyable);
                    copyable = copy;
                }
                else
                {
                    dictionary.GetValue(ref allocator, key) += step.kind;
                    model[key] = model.GetValueOrDefault(key) + step.kind;
                    copyable[key] = model[key];
                }
                Assert.Equal(model.Count, dictionary.Count);
            },
            allocators =>
            {
                Dictionary<int, int> found = [];
                foreach (ref var entry in dictionary.GetEnumerator(ref allocators[0]))
                    found.Add(entry.key, entry.value);
                Assert.Equal(model, found);
                Assert.Equal(model, copyable.ToDictionary());
            },
            () => (dictionary, copyable, model) = (default, new(), [])
        );
    }

    [Fact]
    public void ADictionaryCanBeGivenItsOwnValues()
    {
        MemoryAllocator allocator = default;
        allocator.Initialize(1000);
        Allocated.Dictionary<int, long> dictionary = default;
        dictionary.Add(ref allocator, 0, 7L);
        for (int i = 1; i < 100; i++)
        {
            // Leaves no room behind the dictionary, so it has to move when it grows.
            allocator.Alloc(16);
            dictionary.Add(ref allocator, i, in dictionary[in allocator, 0]);
            Assert.Equal(7L, dictionary[in allocator, i]);
        }
        allocator.Dispose();
    }

    [Fact]
    public void SparseSetKeepsReferencesUntilItMerges()
    {
        Allocated.SparseSet<long> set = default;
        Dictionary<int, long> model = [];
        Run(
            (allocators, step) =>
            {
                ref var allocator = ref allocators[0];
                int id = step.value;
                set.Validate(ref allocator, id + 1);
                if (step.kind < 3)
                {
                    set.Remove(ref allocator, id);
                    model.Remove(id);
                }
                else if (step.kind == 3)
                    set.Merge(ref allocator);
                else
                {
                    ref long value = ref set.Get(ref allocator, id);
                    set.Validate(ref allocator, id + 200);
                    set.Get(ref allocator, id + 100) = -id;
                    value = step.kind;
                    model[id] = step.kind;
                    model[id + 100] = -id;
                }
            },
            allocators =>
            {
                Assert.All(model, pair => Assert.Equal(pair.Value, set.Read(in allocators[0], pair.Key)));
                Assert.True(set.Length <= 2 * 160 + 8, $"{set.Length} slots for at most 160 values");
            },
            () => (set, model) = (default, [])
        );
    }
}
