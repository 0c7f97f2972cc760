using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.UI;

partial class HUDScreen
{
    static readonly Look shelf = new(
        static (p, area) =>
        {
            var top = new Rect(area.x, area.y, area.width, area.height + Theme.PanelRadius);
            p.Fill(top, Brush.Down(area, Color.Hex("12303B").WithAlpha(0.78f), Color.Hex("08161F").WithAlpha(0.94f)), Theme.PanelRadius);
            p.Outline(
                top.Inflate(-1),
                Brush.Down(new Rect(area.x, area.y, area.width, 60), Theme.Light.WithAlpha(0.4f), Theme.Light.WithAlpha(0)),
                2,
                Theme.PanelRadius - 1
            );
        },
        Theme.PanelRadius
    );

    static readonly Look pointing = new(static (p, area) => PaintFrame(p, area, 20));
    static readonly Look pointingAround = new(static (p, area) => PaintFrame(p, area.Inflate(11), 24), 24);
    static readonly Look pointingRing = new(static (p, area) => PaintFrame(p, area, area.width / 2));

    /// <summary>A frame around the part in which it lies, hidden until a map points there.</summary>
    internal static Part Frame() =>
        new()
        {
            IsFloating = true,
            Width = Length.Fill,
            Height = Length.Fill,
            Background = pointingAround,
            IsHiddenByDefault = true,
            Transition = Theme.PopupTransition,
        };

    public HUDScreen()
    {
        var frame = new Part
        {
            Width = CardsComponent.cardWidth + 22,
            Height = CardsComponent.cardWidth * CardFace.Tallness + 22,
            Background = pointing,
            IsHiddenByDefault = true,
            Transition = Theme.PopupTransition,
        };
        (Level, LetsPointerThrough, Transition) = (ScreenLevel.Hud, true, Theme.PanelTransition);
        var ring = new Part
        {
            Width = 122,
            Height = 122,
            Background = pointingRing,
            IsHiddenByDefault = true,
            Transition = Theme.PopupTransition,
        };
        var manaFrame = Frame();
        playerManaComponent = new PlayerManaComponent
        {
            Width = 132,
            Margin = new Edges(0, 8, 0, 0),
            Modules = [new TutorialPartComponentModule(UIHighlightTag.Resources, manaFrame)],
        };
        playerManaComponent.Add(manaFrame);
        cardsComponent = new CardsComponent
        {
            Refused = AnswerCard,
            Modules = [new TutorialListHighlightComponentModule(UIHighlightTag.Unit, frame), new TutorialListComponentModule(UITag.Unit)],
        };
        Children =
        [
            mainBaseDamage = new MainBaseDamageComponent(),
            buildingMenu = new BuildingMenuComponent
            {
                Modules = [new TutorialListHighlightComponentModule(UIHighlightTag.Building, ring), new TutorialListComponentModule(UITag.Building)],
            },
            hand = new Row
            {
                Anchor = Place.Bottom,
                IsLayer = true,
                TakesPointer = true,
                Background = shelf,
                Padding = new Edges(24, 12, 34, 18),
                Gap = 14,
                Align = Place.TopLeft,
                Children = [playerManaComponent, new Column { Gap = 17, Children = [playerManaComponent.Tube, cardsComponent] }],
            },
            switchPlayersButton = new SwitchPlayersButtonComponent
            {
                Anchor = Place.Right,
                Margin = Theme.Margin,
                IsHiddenByDefault = true,
                Pressed = SwitchSpectatorSide,
            },
            frame,
            ring,
        ];
    }

    static void PaintFrame(IPainter p, Rect area, float radius)
    {
        p.Outline(area, Theme.Ink.WithAlpha(0.5f), 13, radius);
        p.Outline(area.Inflate(-3), Theme.Amber, 7, radius - 3);
    }
}
