using Hollin;
using Xunit;

namespace Loam.ECS.Tests;

public sealed class DataConfigTests
{
    public struct Armour : IStructComponent
    {
        public int value;
    }

    public struct TopSpeed : IStructComponent
    {
        public int value,
            uphill;
    }

    public struct IsMelee : IStructComponent;

    public struct Title : IComponentStatic
    {
        public string text;
    }

    public struct Counted : IComponentInitializable, IComponentDeinitializable, IStructComponent
    {
        internal static int alive;

        public int value;

        public readonly void Initialize(in Entity entity) => alive++;

        public readonly void Deinitialize(in Entity entity) => alive--;
    }

    static DataConfig Make(params IComponentBase[] set) => new() { set = set };

    [Fact]
    public void LaterConfigsFillGapsOrReplace()
    {
        using var test = new TestWorld();
        var entity = test.world.AddEntity();
        Make(new Armour { value = 1 }, new Title { text = "first" }).Apply(entity);
        var second = Make(new Armour { value = 2 }, new TopSpeed { value = 2 }, new Title { text = "second" });
        second.Apply(entity);
        Assert.Equal((1, 2, "second"), (entity.Read<Armour>().value, entity.Read<TopSpeed>().value, entity.ReadStatic<Title>().text));
        second.Apply(entity, overrideIfExist: true);
        Assert.Equal(2, entity.Read<Armour>().value);
        Assert.False(test.world.HasDataBit(entity, AllComponentTypes<Title>.typeId));

        var skill = test.world.AddEntity();
        skill.SetStatic<Title>(entity);
        Assert.Equal("second", skill.ReadStatic<Title>().text);
    }

    [Fact]
    public void RemovedComponentsAreReportedAndCanBeSetAgain()
    {
        using var test = new TestWorld();
        var entity = test.world.AddEntity();
        Counted.alive = 0;
        Make(new Counted { value = 1 }, new IsMelee()).Apply(entity);
        var change = Make(new Counted { value = 2 });
        change.remove = [new(typeof(Counted)), new(typeof(IsMelee))];
        change.Apply(entity);
        Assert.Equal((2, 1, false), (entity.Read<Counted>().value, Counted.alive, entity.Has<IsMelee>()));
    }

    [Fact]
    public void FilesBuildOnTemplates()
    {
        using var engine = new Engine();
        using var test = new TestWorld();
        string folder = Directory.CreateTempSubdirectory().FullName;
        try
        {
            WorldUtilities.InitComponentTypeId<Armour>();
            WorldUtilities.InitComponentTypeId<TopSpeed>();
            WorldUtilities.InitComponentTypeId<IsMelee>();
            var assets = new Assets(folder);
            DataConfigAssets.Register(assets);
            assets.types.AddFolder<DataConfigTemplate>("templates");
            assets.types.AddFolder<DataConfig>("units");
            Write("templates/tracked.json", """{ "set": { "Armour": { "value": 5 }, "TopSpeed": { "value": 1, "uphill": 4 }, "IsMelee": {} } }""");
            Write("units/raider.json", """{ "templates": ["tracked"], "set": { "TopSpeed": { "value": 9 } }, "remove": ["IsMelee"] }""");
            Write("units/broken.json", """{ "remove": ["IsMele"] }""");

            var raider = assets.Load<DataConfig>("raider", this);
            Assert.Equal((5, 9, 4, false), (raider.Read<Armour>().value, raider.Read<TopSpeed>().value, raider.Read<TopSpeed>().uphill, raider.Has<IsMelee>()));

            // The number follows from the path, not from the order of loading.
            ConfigId<DataConfig> id = raider;
            Assert.Equal(raider, id.GetData());
            assets.Release(this);
            ConfigId<DataConfig> again = assets.Load<DataConfig>("raider", this);
            Assert.Equal(id, again);

            string fault = Assert.Single(Assert.Throws<AssetException>(() => assets.Load<DataConfig>("broken", this)).faults);
            Assert.Contains("units/broken.json:1: \"IsMele\" is no component. Did you mean \"IsMelee\"?", fault);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }

        void Write(string path, string text)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, path))!);
            File.WriteAllText(Path.Combine(folder, path), text);
        }
    }
}
