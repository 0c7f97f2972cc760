using System.Text.Json;

namespace Hollin;

/// <summary>
/// Converts the values of a content file to objects. Errors are collected, so that a single run reports all of them. An invalid value is replaced by the
/// default of its type.
/// </summary>
public sealed partial class AssetReader
{
    readonly Assets assets;
    readonly Assets.Entry entry;
    readonly List<string> faults;

    internal AssetReader(Assets assets, Assets.Entry entry, List<string> faults)
    {
        this.assets = assets;
        this.entry = entry;
        this.faults = faults;
    }

    /// <summary>Path of the file, for error messages.</summary>
    public string file => entry.file;

    public void Fault(DataNode at, string message) => faults.Add($"{file}:{at.line}: {message}");

    public T? Read<T>(DataNode node) => (T?)Read(typeof(T), node);

    public object? Read(Type type, DataNode node) => Read(type, node, null);

    /// <summary>Remembers a reference to a text, so that a check of all content can test whether the text exists.</summary>
    internal TextRef Note(TextRef text, DataNode at)
    {
        assets.NoteText(text, $"{file}:{at.line}: ");
        return text;
    }

    /// <summary>Sets the public members that the object contains. The others keep their values.</summary>
    public void Fill(object target, DataNode node) => Fill(target, node, typeIsNamed: false);

    /// <summary>Creates the object of a file. Its type is the one in the file, or else the requested one.</summary>
    internal object? ReadRoot(Type wanted, DataNode node)
    {
        var convert = assets.FindConverter(wanted);
        bool typeIsNamed = false;
        var type = convert == null ? ConcreteType(wanted, node, out typeIsNamed) : wanted;
        if (type == null || (convert == null ? Create(type, node) : ConvertNode(wanted, node, convert)) is not { } asset)
            return null;
        if (asset is ConfigAsset config)
        {
            config.name = Path.GetFileNameWithoutExtension(file);
            config.path = entry.key;
        }
        // Set before the fields are read, so that configs can refer to each other in a circle.
        entry.asset = asset;
        if (convert == null)
            Fill(asset, node, typeIsNamed);
        (asset as ConfigAsset)?.OnLoaded();
        return asset;
    }

    object? Read(Type type, DataNode node, object? current)
    {
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return node.kind == JsonValueKind.Null ? null : Read(inner, node, null);
        if (assets.FindConverter(type) is { } convert)
            return ConvertNode(type, node, convert);
        if (node.kind == JsonValueKind.Null)
            return type.IsValueType ? ReportWrongType(type, node, $"a {type.Name}") : null;
        if (type.IsEnum)
            return ReadEnum(type, node);
        if (IsScalar(type))
            return ReadScalar(type, node);
        if (typeof(IAssetRef).IsAssignableFrom(type))
            return ReadReference(type, node);
        if (node.kind == JsonValueKind.String && assets.IsLoadable(type))
            return assets.LoadFor(entry, type, node.text, $"{file}:{node.line}: ", faults);
        return IsCollection(type) ? ReadCollection(type, node) : ReadObject(type, node, current);
    }

    object? ConvertNode(Type type, DataNode node, Func<DataNode, AssetReader, object?> convert)
    {
        try
        {
            return convert(node, this);
        }
        catch (FormatException e)
        {
            Fault(node, e.Message);
            return Default(type);
        }
    }

    object? ReadReference(Type type, DataNode node)
    {
        if (node.kind != JsonValueKind.String)
            return ReportWrongType(type, node, "the path of an asset as text");
        var reference = (IAssetRef)Activator.CreateInstance(type, node.text)!;
        assets.NoteReference(reference, $"{file}:{node.line}: ");
        return reference;
    }

    object? ReadObject(Type wanted, DataNode node, object? current)
    {
        if (node.kind != JsonValueKind.Object)
            return ReportWrongType(wanted, node, $"an object with the fields of {wanted.Name}");
        var type = ConcreteType(wanted, node, out bool typeIsNamed);
        if (type == null)
            return null;
        // A struct keeps the values that its owner has set before. A class is created again, since its default may be shared.
        var target = type.IsValueType && current != null ? current : Create(type, node);
        if (target == null)
            return null;
        Fill(target, node, typeIsNamed);
        if (target is ConfigAsset config)
            entry.AddPart(config);
        return target;
    }

    void Fill(object target, DataNode node, bool typeIsNamed)
    {
        if (node.kind != JsonValueKind.Object)
        {
            ReportWrongType(target.GetType(), node, $"an object with the fields of {target.GetType().Name}");
            return;
        }
        var members = DataMembers.Of(target.GetType());
        var given = new HashSet<string>(StringComparer.OrdinalIgnoreCase);
        foreach (var (name, value) in node.fields)
        {
            if (!given.Add(name))
                Fault(value, $"\"{name}\" is given twice. Remove one.");
            else if (members.Find(name) is { } member)
                member.set(target, Read(member.type, value, member.get(target)));
            else if (!(typeIsNamed && name == "type"))
                Fault(value, $"{target.GetType().Name} has no field \"{name}\".{Spelling.Hint(name, members.names)}");
        }
        foreach (var member in members.all)
            if (member.isRequired && !given.Contains(member.name))
                Fault(node, $"{target.GetType().Name} needs a value for \"{member.name}\".");
    }

    Type? ConcreteType(Type wanted, DataNode node, out bool typeIsNamed)
    {
        typeIsNamed = false;
        if (wanted.IsValueType || (!wanted.IsAbstract && DataMembers.Of(wanted).Find("type") != null))
            return wanted;
        if (node["type"] is not { kind: JsonValueKind.String } named)
        {
            if (!wanted.IsAbstract)
                return wanted;
            Fault(node, $"Which {wanted.Name}? Name it in a field \"type\".{Spelling.Hint("", assets.types.NamesFor(wanted))}");
            return null;
        }
        typeIsNamed = true;
        return TypeNamed(wanted, named.text, named);
    }

    Type? TypeNamed(Type family, string name, DataNode at)
    {
        if (assets.types.Find(family, name) is { } type)
            return type;
        if (family.Name == name && !family.IsAbstract)
            return family;
        Fault(at, $"\"{name}\" is no known {family.Name}.{Spelling.Hint(name, assets.types.NamesFor(family))}");
        return null;
    }

    object? Create(Type type, DataNode node)
    {
        if (type.IsValueType || type.GetConstructor(Type.EmptyTypes) != null)
            return Activator.CreateInstance(type);
        Fault(node, $"{type.Name} cannot be read from a file: it has no constructor without parameters.");
        return null;
    }

    object? ReportWrongType(Type type, DataNode node, string expected)
    {
        Fault(node, $"Expected {expected}, found {node.description}.");
        return Default(type);
    }

    static object? Default(Type type) => type.IsValueType ? Activator.CreateInstance(type) : null;
}
