using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A tavern's table with guests. The lamp is lit while one can be hired.</summary>
public sealed class TavernScrollItemComponent : Part
{
    const float width = 775,
        tableFoot = 155,
        cardsFoot = 230;

    static readonly Look rope = new(
        static (painter, area) => LookPaint.Rope(painter, new float2(area.center.x, 0), new float2(area.center.x, area.height), 0, 6),
        8
    );

    readonly Part light;
    readonly Image lantern,
        lanternOut,
        table,
        tableOut;
    readonly Label textTavernHeader,
        textTavernClosedInitially;
    readonly BonusTooltip bonusTooltip;
    readonly ListPart<TavernPurchaseItemComponent> units;

    public TavernScrollItemComponent()
    {
        (Width, Height) = (width, Length.Fill);
        Children =
        [
            light = new Part
            {
                Width = 900,
                Height = 1200,
                Anchor = Place.Top,
                IsLayer = true,
                Background = new Look(WreckPainting.PaintLight),
            },
            new Part
            {
                Width = 12,
                Height = 270,
                Anchor = Place.Top,
                Background = rope,
            },
            lantern = Lantern(),
            lanternOut = Lantern(),
            table = Table(),
            tableOut = Table(),
            units = new ListPart<TavernPurchaseItemComponent>(static () => new TavernPurchaseItemComponent())
            {
                Arrangement = Arrangement.Row,
                Gap = 12,
                Anchor = Place.Bottom,
                Offset = new float2(0, -cardsFoot),
                Align = Place.Top,
            },
            new Column
            {
                Anchor = Place.Bottom,
                Offset = new float2(0, -72),
                Align = Place.Top,
                Gap = 8,
                Height = 130,
                Children =
                [
                    new Row
                    {
                        Background = Theme.Tile,
                        Padding = new Edges(26, 12),
                        Gap = 18,
                        Children = [textTavernHeader = new Label(style: Theme.Title), bonusTooltip = new BonusTooltip()],
                    },
                    textTavernClosedInitially = new Label(Texts.TavernClosed, Theme.Body with { Color = Theme.Dim }),
                ],
            },
        ];
        lanternOut.Tint = Hollin.Color.Hex("9AA6B8");
        tableOut.Tint = Hollin.Color.Hex("6F7C92");
    }

    public void SetData(Tavern tavern, int orderNum)
    {
        textTavernHeader.Text = Texts.TavernNumber.With(orderNum);
        bonusTooltip.SetBuilding(Metagame.castles.GetTavernBonusValueFormatted(tavern.Id), tavern.LordId);
        RedrawOpenedState(tavern.Status);
        units.SetItems(tavern.Units.Count, (item, i) => item.SetData(tavern, i));
    }

    void RedrawOpenedState(Tavern.Types.TavernStatus status)
    {
        bool isOpened = status == Tavern.Types.TavernStatus.Opened;
        light.IsShown = lantern.IsShown = table.IsShown = isOpened;
        lanternOut.IsShown = tableOut.IsShown = !isOpened;
        textTavernHeader.Color = isOpened ? Theme.Bone : Theme.Dim;
        textTavernClosedInitially.IsShown = status == Tavern.Types.TavernStatus.ClosedInitially;
    }

    protected override void OnInit()
    {
        lantern.Load(CardPictures.Load("things/lantern", Theme.Amber));
        lanternOut.Load(CardPictures.Load("things/lantern-out", Theme.Amber));
        table.Load(CardPictures.Load("things/table", Theme.Amber, isLarge: true));
        tableOut.Load(CardPictures.Load("things/table", Theme.Dim, isLarge: true));
    }

    static Image Lantern() =>
        new()
        {
            Width = 160,
            Height = 168,
            Anchor = Place.Top,
            Offset = new float2(0, 240),
        };

    static Image Table() =>
        new()
        {
            Width = 780,
            Height = 819,
            Anchor = Place.Bottom,
            Offset = new float2(0, -tableFoot),
        };
}
