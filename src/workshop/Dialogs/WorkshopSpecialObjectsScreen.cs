using Hollin;
using Hollin.Screens;
using Orrery.Map.Triggers;
using Orrery.UI;

namespace Orrery.Workshop;

/// <summary>A package on the map: its name, and what its maker left open for each place.</summary>
sealed class WorkshopSpecialObjectsScreen() : ObjectScreen(Texts.WorkshopPackage)
{
    MapData mapData = null!;

    public void OnParametersPass(MapData mapData, MapData.Dependencies.Item placement, Action onChanged)
    {
        this.mapData = mapData;
        this.onChanged = () =>
        {
            mapData.SetDirty();
            onChanged();
        };
        AddLine(Texts.WorkshopName, placement.name, text => placement.name = text.Length > 0 ? text : $"Item {placement.id}");
        foreach (var trigger in placement.triggers)
            if (placement.GetReflectionData(trigger.id) is { } open)
                AddTrigger(trigger, open);
        AddRemoval(() => mapData.dependencies!.Remove(placement));
    }

    void AddTrigger(MapData.Trigger trigger, MapData.TriggerReflectionData open)
    {
        content.Add(new Label(trigger.name, Theme.Heading));
        if (open.overridePlayers)
            content.Add(new PlayerMaskRow(trigger, () => onChanged?.Invoke()));
        AddFields(trigger.conditions, open.conditionOverrides?.Select(static one => one.replacementMask));
        AddFields(trigger.conditionGroup.conditions, open.conditionOrOverrides?.Select(static one => one.replacementMask));
        AddFields(trigger.actions, open.actionOverrides?.Select(static one => one.replacementMask));
    }

    void AddFields(IEnumerable<object>? values, IEnumerable<bool[]?>? masks)
    {
        foreach (var (value, mask) in (values ?? []).Zip(masks ?? []))
        {
            if (mask?.Contains(true) != true)
                continue;
            content.Add(new Label(GenericScreen.CaptionOf(value), Theme.Strong));
            var fields = TriggerKinds.GetFields(value.GetType());
            for (int i = 0; i < math.min(fields.Count, mask.Length); i++)
            {
                var (field, description) = fields[i];
                if (mask[i])
                    content.Add(new FieldEditor(mapData, description.caption is { Length: > 0 } caption ? caption : field.Name, description.fieldType, field.GetValue(value) ?? "", changed =>
                    {
                        field.SetValue(value, changed);
                        mapData.SetDirty();
                    }));
            }
        }
    }
}
