using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A perk's banner, name and description.</summary>
public sealed class PerkInfoComponent : Part
{
    // Only for new perks.
    readonly PerkVisualBack? effect;
    readonly PerkFlagComponent perkFlag;
    readonly Label perkNameText,
        perkDescriptionComponent;

    /// <param name="isNew">Shows the perk large and alone, with light around it, not as a row of a list.</param>
    public PerkInfoComponent(bool isNew = false)
    {
        perkFlag = new PerkFlagComponent(isNew ? 240 : 84);
        perkNameText = new Label(style: isNew ? Theme.Display : Theme.Title) { MaxLines = 1, SmallestScale = 0.7f };
        perkDescriptionComponent = new Label(style: isNew ? Theme.Heading : Theme.Body) { Width = Length.Fill };
        if (isNew)
        {
            Arrangement = Arrangement.Column;
            Gap = 22;
            Align = Place.Top;
            perkDescriptionComponent.Align = Place.Top;
            Children = [effect = new PerkVisualBack(), perkFlag, perkNameText, perkDescriptionComponent];
            return;
        }
        Arrangement = Arrangement.Row;
        Width = Length.Fill;
        Padding = new Edges(32, 24);
        Gap = 30;
        Align = Place.Left;
        perkNameText.Width = Length.Fill;
        Children =
        [
            perkFlag,
            new Column
            {
                Width = Length.Fill,
                Gap = 6,
                Children = [perkNameText, perkDescriptionComponent],
            },
        ];
    }

    public void SetInfo(int perkId)
    {
        if (PerkLook.Find(perkId) is not { } perk)
        {
            Log.Error($"PerkInfoComponent: Could not find perk config for perkId: {perkId}.");
            return;
        }
        perkFlag.SetInfo(perkId);
        (perkNameText.Text, perkNameText.Color, perkDescriptionComponent.Text) = (perk.name, Theme.Lighter(perk.color, 0.3f), perk.description);
        if (effect != null)
            effect.Show(perk.color);
        else
            Background = Theme.Panel.With(Theme.Glow(perk.color, new float2(74, 78), 260, Theme.PanelRadius));
    }
}

/// <summary>Light and flying sparks behind a new perk.</summary>
public sealed class PerkVisualBack : Part
{
    const float size = 900;

    readonly Marks particles = new();
    Color color;

    public PerkVisualBack()
    {
        IsFloating = true;
        Width = size;
        Height = size;
        Anchor = Place.Top;
        Pivot = Place.Center;
        Offset = new float2(0, 150);
        Background = new Look(PaintLight);
        Add(particles);
    }

    public void Show(Color newColor)
    {
        color = newColor;
        Repaint();
        Animate(
            new Tween
            {
                seconds = 1,
                ease = Ease.OutCubic,
                update = Fly,
                complete = particles.Clear,
            }
        );
    }

    protected override void OnHideBegin() => particles.Clear();

    void Fly(float way)
    {
        particles.Clear();
        for (int i = 0; i < 24; i++)
        {
            var at = new float2(size / 2, size / 2) + Twinkles.DirectionOf(i) * (90 + way * (150 + 60 * (i % 4)));
            Twinkles.AddSpark(particles, i, at, Theme.Lighter(color, 0.45f), 1 - way, 0.35f + 0.25f * (i % 3));
        }
    }

    void PaintLight(IPainter p, Rect area)
    {
        p.Fill(area, Brush.Radial(area.center, size / 2, color.WithAlpha(0.7f), color.WithAlpha(0)));
        LookPaint.Rays(p, area.center, size / 2.2f, Theme.Lighter(color, 0.4f).WithAlpha(0.3f));
    }
}
