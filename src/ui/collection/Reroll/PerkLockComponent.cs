using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A perk of the card. A press locks or unlocks it.</summary>
public sealed class PerkLockComponent : Part
{
    const float width = 178;

    readonly PerkFlagComponent perkFlagComponent;
    readonly Part lockedIcon;
    readonly Label name;
    readonly Button flag,
        infoButton;

    public PerkLockComponent()
    {
        Arrangement = Arrangement.Column;
        Width = width + 30;
        Gap = 12;
        Align = Place.Top;
        Children =
        [
            flag = new Button
            {
                Style = null,
                Padding = 0,
                MinHeight = 0,
                Radius = 14,
                Children =
                [
                    perkFlagComponent = new PerkFlagComponent(width),
                    lockedIcon = new Part
                    {
                        Width = Length.Fill,
                        Height = Length.Fill,
                        Background = new Look(PaintRope, 30),
                        IsHiddenByDefault = true,
                    },
                ],
            },
            name = new Label(style: Theme.Heading with { Size = 27 })
            {
                Width = Length.Fill,
                Align = Place.Top,
                MaxLines = 1,
                SmallestScale = 0.7f,
            },
            infoButton = new Button(icon: "Information") { MinHeight = 56 },
        ];
    }

    /// <param name="onClick">Gets the perk's id on the server.</param>
    public void SetInfo(int perkConfigId, string perkId, bool locked, Action<string> onClick)
    {
        perkFlagComponent.SetInfo(perkConfigId);
        (perkFlagComponent.IsGlowing, lockedIcon.IsShown, name.Text) = (locked, locked, PerkLook.Find(perkConfigId)?.name);
        flag.Pressed = () => onClick(perkId);
        infoButton.Pressed = () => ScreenStack.current.Show<PerkInfoScreen>(screen => screen.OnParametersPass(perkConfigId));
    }

    static void PaintRope(IPainter p, Rect area)
    {
        LookPaint.Rope(p, new float2(-12, area.height * 0.42f), new float2(area.width + 12, area.height * 0.78f), 7, 12);
        LookPaint.Rope(p, new float2(area.width + 12, area.height * 0.42f), new float2(-12, area.height * 0.78f), 7, 12);
        var seal = new Rect(area.center.x - 33, area.height * 0.6f - 33, 66, 66);
        p.Fill(seal.Inflate(4), Theme.Ink, 37);
        p.Fill(seal, Brush.Down(seal, Color.Hex("FFD883"), Color.Hex("F2A43A")), 33);
        p.Icon("Lock", seal.Inflate(-15), LookPaint.Letters);
    }
}
