namespace Loam.ECS.Tests;

/// <summary>Compares random changes, also inside of loops and across restored states, with a plain dictionary.</summary>
public sealed class StructureTests(ITestOutputHelper output)
{
    readonly Dictionary<Entity, Dictionary<Type, float>> model = [];
    readonly List<Entity> handles = [];
    Random random = new(0);

    [Fact]
    public void StoragesAndFiltersFollowASimpleModel()
    {
        int seed = Environment.GetEnvironmentVariable("SEED") is { } given ? int.Parse(given) : Environment.TickCount;
        output.WriteLine($"SEED={seed} repeats this run.");
        random = new Random(seed);
        Filter healthy = default,
            fastOnly = default,
            either = default;
        using var test = new TestWorld(() =>
            new StepSystem(_ =>
            {
                for (int i = 0; i < 20; i++)
                    ChangeSomething();
                foreach (var unit in healthy)
                    if ((unit.id + random.Next(8)) % 8 == 0)
                        ChangeSomething();
            })
        );
        healthy = Filter.Create().With<Health>().Push();
        fastOnly = Filter.Create().With<Speed>().Without<Health>().Without<IsStunned>().Push();
        either = Filter.Create().Any<IsStunned, Title>().Push();
        State? kept = null;
        Dictionary<Entity, Dictionary<Type, float>> keptModel = [];
        for (int tick = 0; tick < 400; tick++)
        {
            test.Run();
            Compare(healthy, Has<Health>);
            Compare(fastOnly, types => Has<Speed>(types) && !Has<Health>(types) && !Has<IsStunned>(types));
            Compare(either, types => Has<IsStunned>(types) || Has<Title>(types));
            foreach (var (entity, types) in model)
                CompareValues(entity, types);
            if (tick % 40 == 10)
            {
                kept ??= new State();
                kept.CopyFrom(test.state);
                keptModel = Copy(model);
            }
            if (tick % 40 == 30)
            {
                test.state.CopyFrom(kept!);
                Replace(keptModel);
            }
        }
        Assert.True(model.Count > 20);
    }

    void ChangeSomething()
    {
        if (handles.Count == 0 || random.Next(12) == 0)
        {
            var entity = new Entity("New");
            model.Add(entity, []);
            handles.Add(entity);
            return;
        }
        var changed = handles[random.Next(handles.Count)];
        switch (random.Next(24))
        {
            case 0:
                changed.Destroy();
                model.Remove(changed);
                handles.Remove(changed);
                break;
            case < 7:
                Set(changed, new Health { value = Next(changed, typeof(Health)) });
                break;
            case < 11:
                Set(changed, new Speed { value = Next(changed, typeof(Speed)) });
                break;
            case < 14:
                Set(changed, new Title { text = Next(changed, typeof(Title)).ToString() });
                break;
            case < 16:
                model[changed][typeof(IsStunned)] = 0f;
                changed.Set<IsStunned>();
                break;
            case < 18:
                Remove<Health>(changed);
                break;
            case < 20:
                Remove<Speed>(changed);
                break;
            case < 22:
                Remove<Title>(changed);
                break;
            default:
                Remove<IsStunned>(changed);
                break;
        }
    }

    float Next(in Entity entity, Type type) => model[entity][type] = random.Next(1000);

    static void Set<T>(in Entity entity, in T value)
        where T : struct, IStructComponent => entity.Set(value);

    void Remove<T>(in Entity entity)
        where T : struct, IStructComponent => Assert.Equal(model[entity].Remove(typeof(T)), entity.Remove<T>());

    void Compare(Filter filter, Func<Dictionary<Type, float>, bool> matches) =>
        Assert.Equal(
            model.Where(pair => matches(pair.Value)).Select(static pair => pair.Key.id).Order(),
            filter.ToArray().Select(static entity => entity.id).Order()
        );

    static bool Has<T>(Dictionary<Type, float> types) => types.ContainsKey(typeof(T));

    static void CompareValues(in Entity entity, Dictionary<Type, float> types)
    {
        Assert.True(entity.IsAlive());
        Assert.Equal(types.GetValueOrDefault(typeof(Health)), entity.Read<Health>().value);
        Assert.Equal(types.GetValueOrDefault(typeof(Speed)), entity.Read<Speed>().value);
        Assert.Equal(types.TryGetValue(typeof(Title), out float title) ? title.ToString() : null, entity.Read<Title>().text);
        Assert.Equal(types.ContainsKey(typeof(IsStunned)), entity.Has<IsStunned>());
    }

    void Replace(Dictionary<Entity, Dictionary<Type, float>> other)
    {
        model.Clear();
        handles.Clear();
        foreach (var (entity, types) in Copy(other))
        {
            model.Add(entity, types);
            handles.Add(entity);
        }
    }

    static Dictionary<Entity, Dictionary<Type, float>> Copy(Dictionary<Entity, Dictionary<Type, float>> source) =>
        source.ToDictionary(static pair => pair.Key, static pair => new Dictionary<Type, float>(pair.Value));
}
