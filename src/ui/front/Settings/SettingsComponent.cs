using System.Reflection;
using Hollin;
using Hollin.Screens;
using Orrery.App;
using GameSettings = Orrery.App.Settings;

namespace Orrery.UI;

/// <summary>The control for one setting.</summary>
public interface ISettingsBlockElement
{
    /// <param name="value">The field's current value, or null for a field without one.</param>
    /// <param name="onChanged">Takes the new value.</param>
    void SetInfo(TextRef label, object? value, Action<object> onChanged);
}

/// <summary>
/// The controls of a block, created from its marked fields. While the block stays the same they are kept, so that a slider isn't
/// replaced while it is dragged.
/// </summary>
public sealed class SettingsComponent : Part
{
    static readonly Dictionary<SettingsFieldType, Func<Part>> blockSources = new()
    {
        [SettingsFieldType.Toggle] = static () => new BlockToggleComponent(),
        [SettingsFieldType.Range] = static () => new BlockProgressComponent(),
        [SettingsFieldType.Language] = static () => new BlockLanguageComponent(),
        [SettingsFieldType.Resolution] = static () => new BlockResolutionComponent(),
        [SettingsFieldType.WholeScreen] = static () => new BlockWholeScreenComponent(),
        [SettingsFieldType.Social] = static () => new BlockSocialComponent(),
        [SettingsFieldType.Account] = static () => new BlockAccountComponent(),
        [SettingsFieldType.AccountDeleting] = static () => new BlockAccountDeletingComponent(),
    };

    readonly Label header = new("", Theme.Title);
    readonly Column elements = new() { Width = Length.Fill, Gap = 40 };
    int generatedBlockIndex = -1;

    public SettingsComponent()
    {
        (Arrangement, Gap) = (Arrangement.Column, 40);
        Children = [header, elements];
    }

    public void SetInfo(GameSettings settings, int blockIndex, Action<GameSettings> onChanged)
    {
        var blocks = settings.visibleBlocks;
        var block = blocks[blockIndex];
        int place = Array.IndexOf(settings.blocks!, block);
        header.Text = new TextRef(((ISettingsBlock)block).localizationHeaderKey);
        if (blockIndex != generatedBlockIndex)
            elements.RemoveAll();
        generatedBlockIndex = blockIndex;
        int count = 0;
        foreach (var (field, mark) in FieldsOf(block.GetType()))
        {
            if (count == elements.Children.Count)
                elements.Add(blockSources[mark.fieldType]());
            ((ISettingsBlockElement)elements.Children[count++]).SetInfo(
                new TextRef(mark.localizationKey),
                field.GetValue(block),
                value => Change(field, value)
            );
        }

        void Change(FieldInfo field, object value)
        {
            // Blocks are structs: this changes the boxed one that settings keeps.
            field.SetValue(settings.blocks![place], value);
            onChanged(settings);
        }
    }

    static IEnumerable<(FieldInfo field, SettingsBlockFieldAttribute mark)> FieldsOf(Type block) =>
        from field in block.GetFields(BindingFlags.Public | BindingFlags.Instance)
        let mark = field.GetCustomAttribute<SettingsBlockFieldAttribute>()
        where mark != null && blockSources.ContainsKey(mark.fieldType)
        orderby mark.order
        select (field, mark);
}
