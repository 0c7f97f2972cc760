namespace Hollin.Tests;

public sealed class AssetsTests
{
    public enum Arm
    {
        Claw,
        Pipe,
    }

    public interface IPart;

    public struct Health : IPart
    {
        public int value;
        public float regrowth;
    }

    public sealed class Weapon : IPart
    {
        public Arm arm;
        public float[] offsets = [];
        public required float range;
    }

    public sealed class Creature : ConfigAsset
    {
        public List<IPart> set = [];
        public List<Creature> templates = [];
        public Creature? prey;
        public AssetRef<Creature> egg;
        public float3 size;
        public Color colour;
        public Health spare = new() { regrowth = 2 };
        public Dictionary<Arm, int> counts = [];
        public HashSet<string> names = new(StringComparer.OrdinalIgnoreCase);
        public int? limit;
    }

    static ContentFixture Content(params (string, string)[] files)
    {
        var content = new ContentFixture(files);
        content.assets.types.AddFolder<Creature>("creatures");
        content.assets.types.Add<Health>("UnitHealth");
        content.assets.types.Add<Weapon>();
        return content;
    }

    [Fact]
    public void AFileFillsPublicFieldsOfEveryKind()
    {
        using var content = Content(
            ("creatures/base.json", "{}"),
            (
                "creatures/crab.json",
                """
                {
                  // Components by name.
                  "set": { "UnitHealth": { "value": 460 }, "Weapon": { "arm": "Pipe", "offsets": [1, 2.5], "range": 3 } },
                  "templates": ["base", "creatures/base"],
                  "egg": "base", "size": [1, 2, 3], "colour": "FF0000", "spare": { "value": 7 }, "counts": { "Claw": 2 }, "limit": 4,
                }
                """
            )
        );
        var crab = content.assets.Load<Creature>("creatures/crab", this);
        Assert.Equal("crab", crab.name);
        Assert.Equal(460, Assert.IsType<Health>(crab.set[0]).value);
        var weapon = Assert.IsType<Weapon>(crab.set[1]);
        Assert.Equal((Arm.Pipe, 3f), (weapon.arm, weapon.range));
        Assert.Equal([1f, 2.5f], weapon.offsets);
        Assert.Same(crab.templates[0], crab.templates[1]);
        Assert.Equal((new float3(1, 2, 3), new Color(1, 0, 0), 2, 4), (crab.size, crab.colour, crab.counts[Arm.Claw], crab.limit));
        Assert.Equal((7, 2f), (crab.spare.value, crab.spare.regrowth));
    }

    [Theory]
    [InlineData("{\n\"set\": {\n\"UnitHealth\": { \"valeu\": 1 } } }", "creatures/a.json:3: Health has no field \"valeu\". Did you mean \"value\"?")]
    [InlineData("{\n\"set\": { \"UnitHealht\": {} } }", "creatures/a.json:2: \"UnitHealht\" is no known IPart. Did you mean \"UnitHealth\"?")]
    [InlineData("{ \"set\": { \"Weapon\": { \"range\": 1, \"arm\": \"Clav\" } } }", "creatures/a.json:1: \"Clav\" is no Arm. Did you mean \"Claw\"?")]
    [InlineData("{ \"set\": { \"Weapon\": {} } }", "creatures/a.json:1: Weapon needs a value for \"range\".")]
    [InlineData("{ \"spare\": { \"value\": 1.5 } }", "creatures/a.json:1: Expected a whole number, found 1.5.")]
    [InlineData(
        "{ \"prey\": \"creatures/b\" }",
        "creatures/a.json:1: There is no Creature \"creatures/b\" (looked for content/creatures/b). Did you mean \"creatures/a\"?"
    )]
    [InlineData("{ \"colour\": \"red\" }", "creatures/a.json:1: \"red\" is not a colour. Write it as RRGGBB or RRGGBBAA.")]
    [InlineData("{\n\"size\": [1, 2, 3]\n\"limit\": 1 }", "creatures/a.json:3: ")]
    public void AFaultNamesFileLineFieldAndRemedy(string text, string fault)
    {
        using var content = Content(("creatures/a.json", text));
        var e = Assert.Throws<AssetException>(() => content.assets.Load<Creature>("a", this));
        Assert.StartsWith(fault, Assert.Single(e.faults));
        Assert.False(content.assets.TryLoad<Creature>("creatures/nothing", this, out _));
    }

    [Fact]
    public void AnAssetLivesAsLongAsAnOwnerOrItsUserDoesEvenInACircle()
    {
        using var content = Content(("creatures/crab.json", """{ "prey": "fish" }"""), ("creatures/fish.json", """{ "prey": "crab" }"""));
        object first = new(),
            second = new();
        var crab = content.assets.Load<Creature>("crab", first);
        var fish = crab.prey!;
        Assert.Same(crab, fish.prey);
        Assert.Same(fish, content.assets.Load<Creature>("fish", second));
        content.assets.Release(first);
        Assert.True(crab.IsAlive());
        content.assets.Release<Creature>("fish", second);
        Assert.False(crab.IsAlive() || fish.IsAlive());
        Assert.NotSame(crab, content.assets.Load<Creature>("crab", first));
    }

    [Fact]
    public void ReleasingTheOwnerCancelsWhatIsStillLoading()
    {
        // Its frames complete the loads, unless a file was read at once.
        using var engine = new Engine();
        using var content = Content(("creatures/crab.json", "{}"));
        object hasty = new();
        var patient = content.assets.LoadAsync<Creature>("crab", this);
        var load = content.assets.LoadAsync<Creature>("crab", hasty);
        content.assets.Release(hasty);
        if (!load.IsCompletedSuccessfully)
            Assert.Throws<OperationCanceledException>(() => engine.RunUntil(load));
        Assert.Same(engine.RunUntil(patient), content.assets.Load<Creature>("crab", this));
    }

    [Fact]
    public void ACloneHasItsOwnListsAndTheSameOtherAssets()
    {
        var prey = new Creature { name = "fish" };
        var weapon = new Weapon { range = 1 };
        var crab = new Creature
        {
            name = "crab",
            prey = prey,
            templates = [prey],
            set = [weapon, new Health { value = 1 }],
            counts = { [Arm.Claw] = 1 },
            names = new(StringComparer.OrdinalIgnoreCase) { "Crab" },
        };
        var copy = crab.Clone();
        crab.templates.Clear();
        crab.counts[Arm.Claw] = 9;
        weapon.range = 5;
        crab.Destroy();
        Assert.Equal(("crab", 1, 1f), (copy.name, copy.counts[Arm.Claw], ((Weapon)copy.set[0]).range));
        Assert.Contains("CRAB", copy.names);
        Assert.Same(prey, copy.prey);
        Assert.Same(prey, copy.templates[0]);
        Assert.True(copy.IsAlive());
        Assert.NotEqual(crab, copy);
    }

    [Fact]
    public void TheCheckReportsTheFaultsOfAllFilesAtOnce()
    {
        using var content = Content(
            ("creatures/good.json", """{ "egg": "bad", "prey": "bad" }"""),
            ("creatures/bad.json", """{ "egg": "lost", "limit": "two" }"""),
            ("stray.json", "{}"),
            ("creatures/broken.json", "{")
        );
        var faults = content.assets.CheckAll();
        Assert.Contains("creatures/bad.json:1: Expected a number, found \"two\".", faults);
        Assert.Contains(faults, f => f.StartsWith("creatures/bad.json:1: There is no Creature \"lost\""));
        Assert.Contains(faults, f => f.StartsWith("stray.json: "));
        Assert.Contains(faults, f => f.StartsWith("creatures/broken.json:1: "));
        Assert.Equal(4, faults.Count);
    }
}
