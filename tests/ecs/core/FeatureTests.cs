using Hollin;

namespace Loam.ECS.Tests;

public sealed class FeatureTests
{
    static readonly List<string> log = [];

    [Fact]
    public void FeaturesAreRegisteredConstructedAndFinishedInOrder()
    {
        log.Clear();
        var list = new FeaturesListCategories
        {
            items =
            [
                new()
                {
                    features =
                    [
                        new()
                        {
                            feature = new First { text = "first" },
                            innerFeatures = [new() { feature = new Inner() }, new() { feature = new Off(), enabled = false }],
                        },
                    ],
                },
                new()
                {
                    features =
                    [
                        new()
                        {
                            feature = new Off(),
                            enabled = false,
                            innerFeatures = [new() { feature = new Second() }],
                        },
                        new() { feature = new Second() },
                    ],
                },
            ],
        };
        using (var test = new TestWorld())
        {
            list.Initialize(test.world, callLateInitialization: true);
            Assert.NotSame(list.items[0].features[0].feature, test.world.GetFeature<First>());
            Assert.Equal("first", test.world.GetFeature<First>()!.text);
            Assert.Same(test.world.GetFeature<Inner>(), test.world.GetFeature<Base>());
            Assert.Null(test.world.GetFeature<Off>());
        }
        Assert.Equal("First sees Second,Inner,Second,late First,late Inner,late Second,end Second,end Inner,end First", string.Join(',', log));
    }

    [Fact]
    public void AFeatureAddsItsConditionsToTheFiltersOfItsSystems()
    {
        using var test = new TestWorld();
        test.world.AddFeature(new Pausing());
        var unit = new Entity("Unit").Set<Health>();
        test.Run();
        Assert.Equal(1f, unit.Read<Health>().value);
        test.world.SetSharedData<IsStunned>();
        test.Run();
        Assert.Equal(1f, unit.Read<Health>().value);
    }

    [Fact]
    public void AFeatureListIsReadFromAFile()
    {
        string folder = Directory.CreateTempSubdirectory("features").FullName;
        try
        {
            File.WriteAllText(
                Path.Combine(folder, "battle.json"),
                """
                {
                  "items": [
                    {
                      "folderCaption": "Fight",
                      "features": [
                        { "feature": { "type": "First", "text": "authored" }, "innerFeatures": [ { "feature": { "type": "Inner" } } ] },
                        { "enabled": false, "feature": { "type": "Off" } }
                      ]
                    },
                    { "features": [ { "feature": { "type": "Second" } } ] }
                  ]
                }
                """
            );
            var assets = new Assets(folder);
            foreach (var type in new[] { typeof(First), typeof(Inner), typeof(Off), typeof(Second) })
                assets.types.Add(type);
            using var test = new TestWorld();
            assets.Load<FeaturesListCategories>("battle", this).Initialize(test.world, callLateInitialization: true);
            Assert.Equal("authored", test.world.GetFeature<First>()!.text);
            Assert.Equal(3, test.world.GetFeatures(new List<Logging>()).Count);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    abstract class Logging : Feature
    {
        protected override void OnConstruct() => log.Add(GetType().Name);

        protected override void OnConstructLate() => log.Add($"late {GetType().Name}");

        protected override void OnDeconstruct() => log.Add($"end {GetType().Name}");
    }

    abstract class Base : Logging;

    sealed class First : Logging
    {
        public string text = "";

        protected override void OnConstruct() => log.Add($"First sees {world.GetFeature<Second>()!.GetType().Name}");
    }

    sealed class Inner : Base;

    sealed class Second : Logging;

    sealed class Off : Logging;

    sealed class Pausing : Feature
    {
        protected override void InjectFilter(ref FilterBuilder builder) => builder.WithoutShared<IsStunned>();

        protected override void OnConstruct() => AddSystem<GrowSystem>();
    }

    sealed class GrowSystem : ISystemFilter
    {
        public Filter CreateFilter() => Filter.Create("Filter-GrowSystem").With<Health>().Push();

        public void AdvanceTick(in Entity entity, in float deltaTime) => entity.Get<Health>().value += 1f;
    }
}
