using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

// What all screens of expeditions say about one.

/// <summary>The danger: five shells, of which so many are broken.</summary>
public sealed class UnitLossRiskComponent : Part
{
    const int images = 5;

    readonly float size;
    int risk = -1;

    public UnitLossRiskComponent(float size = 36)
    {
        this.size = size;
        (Width, Height, Tip) = (size * 1.2f * images, size, Texts.ExpeditionsRisk);
    }

    public void SetRiskValue(int value) => Repaint(ref risk, value);

    protected override float Outset => 4;

    protected override void OnPaint(IPainter painter)
    {
        for (int i = 0; i < images; i++)
            LookPaint.Fan(painter, new float2(size * (0.6f + 1.2f * i), size * 0.96f), size, i < risk ? Theme.Warning : Color.Hex("5E7F88"), i < risk);
    }
}

/// <summary>How many may go, and how dangerous it is.</summary>
public sealed class ExpeditionInfoComponent : Part
{
    readonly Label textUnitsAmount;
    readonly UnitLossRiskComponent complexityComponent;

    public ExpeditionInfoComponent()
    {
        (Arrangement, Gap, Align) = (Arrangement.Row, 34, Place.Left);
        Children =
        [
            new Row { Gap = 10, Children = [new Icon("AccountGroup", 38, Theme.Light), textUnitsAmount = new Label(style: Theme.Value with { Size = 32 })] },
            complexityComponent = new UnitLossRiskComponent(),
        ];
    }

    public void Redraw(Expedition expedition)
    {
        textUnitsAmount.Text = $"{expedition.UnitSlots}";
        complexityComponent.SetRiskValue(Metagame.expeditions.GetDeathRage(expedition));
    }
}

/// <summary>As many pearls as the rarity counts, and its name.</summary>
public sealed class ExpeditionRarityComponent : Part
{
    const float pearl = 17,
        step = 22;

    readonly Label textRarity;
    readonly Part imageRarity;

    public ExpeditionRarityComponent()
    {
        (Arrangement, Gap, Align) = (Arrangement.Row, 12, Place.Left);
        Children = [imageRarity = new Part { Height = pearl }, textRarity = new Label(style: Theme.Heading with { Size = 27 })];
    }

    public void SetRarity(Rarity rarity)
    {
        var color = Theme.Rarity[(int)rarity];
        (textRarity.Text, textRarity.Color) = (rarity.ToString(), color);
        imageRarity.Width = step * (int)rarity;
        imageRarity.Background = new Look(
            (painter, _) =>
            {
                for (int i = 0; i < (int)rarity; i++)
                {
                    painter.Fill(new Rect(i * step, 0, pearl, pearl), Theme.Ink, pearl / 2);
                    painter.Fill(new Rect(i * step + 2, 2, pearl - 4, pearl - 4), color, pearl / 2 - 2);
                }
            }
        );
    }
}
