using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.UI;

/// <summary>A unit's special abilities. A press on an icon explains it.</summary>
public sealed class AbilitiesComponent : Part
{
    readonly ListPart<AbilityItemComponent> list;

    public AbilitiesComponent()
    {
        Arrangement = Arrangement.Row;
        Width = Length.Fill;
        Gap = 20;
        Align = Place.Left;
        Children =
        [
            new Label(Texts.UnitAbilities, Theme.Heading),
            list = new ListPart<AbilityItemComponent>(static () => new AbilityItemComponent()) { Arrangement = Arrangement.Row, Gap = 16 },
        ];
    }

    public void SetData(UnitDescription.Ability[]? abilities)
    {
        IsShown = abilities is { Length: > 0 };
        list.SetItems(abilities ?? [], static (item, ability) => item.SetInfo(ability));
    }
}

public sealed class AbilityItemComponent : Button
{
    readonly Icon icon;

    public AbilityItemComponent()
    {
        Style = null;
        Background = Theme.Pill;
        Padding = new Edges(20, 12);
        MinHeight = 0;
        Radius = float.MaxValue;
        Add(icon = new Icon("", 42, Theme.Mint));
    }

    public void SetInfo(UnitDescription.Ability ability)
    {
        icon.Name = ability.iconResource;
        Pressed = () => ScreenStack.current.Show<AbilityInfoScreen>(screen => screen.OnParametersPass(ability.iconResource, ability.text));
    }
}
