using System.Globalization;
using System.Reflection;
using Hollin;
using Hollin.Screens;
using Loam.ECS;

namespace Orrery.Console;

/// <summary>Changes configs from <c>content/</c> while the game runs. The files don't change.</summary>
public sealed class ConfigCommands : ConsoleModule
{
    // The original values, by path.
    readonly Dictionary<string, ConfigAsset> originals = [];

    public override string Alias => "config";
    public override string Help => "Values of files under content, until the game ends";

    [ConsoleCommand("Lists the values of a file that the game has loaded, such as look/look: all, or those whose names hold a text.")]
    public void Show(string path, string text = "")
    {
        if (Find(path) is not { } config)
            return;
        foreach (var member in ReflectionEx.GetFieldsAndProperties(config.GetType()))
            if (member.Name.Contains(text, StringComparison.OrdinalIgnoreCase))
                Console.Print(string.Create(CultureInfo.InvariantCulture, $"{member.Name}: {ReflectionEx.GetValue(member, config) ?? "none"}"));
    }

    [ConsoleCommand("Gives one of them another number or text, for this start. Don't meet others with changed rules.")]
    public void Set(string path, string name, string value)
    {
        if (Find(path) is not { } config)
            return;
        var member = Array.Find(ReflectionEx.GetFieldsAndProperties(config.GetType()), one => one.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        var type = (member as FieldInfo)?.FieldType;
        if (type == null || !typeof(IConvertible).IsAssignableFrom(type))
        {
            Console.Print(type == null ? $"{path} has no \"{name}\"." : $"{name} is more than a number or a text. Change its file.");
            return;
        }
        object read;
        try
        {
            read = type.IsEnum ? Enum.Parse(type, value, ignoreCase: true) : Convert.ChangeType(value, type, CultureInfo.InvariantCulture);
        }
        catch (Exception e) when (e is FormatException or OverflowException or ArgumentException)
        {
            Console.Print($"{name} wants a value of type {type.Name}.");
            return;
        }
        if (!originals.ContainsKey(config.path))
            originals.Add(config.path, ReflectionEx.DeepClone(config)!);
        ReflectionEx.SetValue(member!, config, read);
        config.SetDirty();
    }

    [ConsoleCommand("Gives all of them back what stands in the file.")]
    public void Reset(string path)
    {
        if (Find(path) is not { } config || !originals.Remove(config.path, out var original))
            return;
        foreach (var field in ReflectionEx.GetFieldsAndProperties(config.GetType()).OfType<FieldInfo>())
            ReflectionEx.SetValue(field, config, ReflectionEx.GetValue(field, original));
        config.SetDirty();
    }

    ConfigAsset? Find(string path)
    {
        try
        {
            if (Engine.current.assets.TryLoad<ConfigAsset>(path, this, out var config))
                return config;
            Console.Print($"There is no file {path} under content.");
        }
        catch (AssetException)
        {
            Console.Print($"The game has not loaded {path} yet.");
        }
        return null;
    }
}
