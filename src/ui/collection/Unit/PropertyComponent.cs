using System.Globalization;
using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A unit's value. It counts up to a new one, with a flash.</summary>
public sealed class PropertyComponent : Part
{
    /// <param name="unit">Written around the number.</param>
    /// <param name="isFloat">Shows one decimal where there is one.</param>
    readonly record struct PropertyViewConfig(PropertyType propertyType, string icon, TextRef caption, TextRef? unit = null, bool isFloat = false);

    static readonly PropertyViewConfig[] configs =
    [
        new(PropertyType.Health, "Heart", Texts.StatHealth),
        new(PropertyType.Armor, "ShieldHalfFull", Texts.StatArmor),
        new(PropertyType.Damage, "Sword", Texts.StatDamage),
        new(PropertyType.HealPerAttack, "HeartPlus", Texts.StatHealPerAttack),
        new(PropertyType.AttackCooldown, "Timer", Texts.StatAttackCooldown, Texts.StatSeconds, isFloat: true),
        new(PropertyType.HealCooldown, "Timer", Texts.StatHealCooldown, Texts.StatSeconds, isFloat: true),
        new(PropertyType.DamagePerSecond, "SwordCross", Texts.StatDamagePerSecond),
        new(PropertyType.Speed, "ShoePrint", Texts.StatSpeed),
        new(PropertyType.AttackDistance, "Bullseye", Texts.StatAttackDistance),
        new(PropertyType.HealerDamage, "HeartPlus", Texts.StatHealerDamage),
        new(PropertyType.DamageOnDestroy, "Bomb", Texts.StatDamageOnDestroy),
        new(PropertyType.AutoDamage, "HeartBroken", Texts.StatAutoDamage),
    ];

    readonly Icon icon;
    readonly Label caption,
        changeDelta;
    readonly NumberLabel value;
    readonly Part onChangeValueEffect;
    PropertyViewConfig config;
    float? prevValue;

    public PropertyComponent()
    {
        (Width, Height) = (Length.Fill, 56);
        Children =
        [
            onChangeValueEffect = new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                IsLayer = true,
                Opacity = 0,
                Background = new Look(static (p, area) => p.Fill(area, Theme.Mint.WithAlpha(0.55f), Theme.ButtonRadius)),
            },
            new Row
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Background = Theme.Well,
                Padding = new Edges(18, 0),
                Gap = 14,
                Children =
                [
                    icon = new Icon("", 30, Theme.Light),
                    caption = new Label(style: Theme.Body with { Color = Theme.Dim })
                    {
                        MaxLines = 1,
                        SmallestScale = 0.8f,
                        Width = Length.Fill,
                    },
                    value = new NumberLabel { Formatter = Write },
                    changeDelta = new Label(style: Theme.Value with { Size = 22, Color = Theme.Mint }),
                ],
            },
        ];
    }

    public void SetInfo(UnitStatistics.Entry entry)
    {
        int index = Array.FindIndex(configs, known => known.propertyType == entry.type);
        if (index < 0)
            return;
        bool isSame = config.propertyType == entry.type;
        config = configs[index];
        (icon.Name, caption.Text) = (config.icon, config.caption);
        if (isSame && prevValue is { } before && before != entry.value)
            Flash();
        value.Set(entry.value, immediately: !isSame || prevValue == null);
        prevValue = entry.value;
        bool changes = MathF.Abs(entry.change) > 0.00001f;
        changeDelta.IsShown = changes;
        if (changes)
            changeDelta.Text = entry.change.ToString("+#,0.#;-#,0.#;0", CultureInfo.InvariantCulture);
    }

    protected override void OnHideBegin() => prevValue = null;

    void Flash() =>
        onChangeValueEffect.Animate(
            new Tween
            {
                from = 1,
                to = 0,
                seconds = 0.8f,
                ease = Ease.OutCubic,
                tag = onChangeValueEffect,
                unscaled = true,
                update = v => onChangeValueEffect.Opacity = v,
            }
        );

    string Write(double number)
    {
        string text = number.ToString(config.isFloat && number != Math.Floor(number) ? "#,0.0" : "#,0", CultureInfo.InvariantCulture);
        return config.unit?.With(text).ToString() ?? text;
    }
}
