using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

partial class FinishMatchScreen
{
    static readonly Color dark = Color.Hex("06131D");

    static readonly Transition appearance = new(0.5f);

    // The middle stays to be seen.
    static readonly Look edges = new(
        static (p, area) =>
        {
            p.Fill(area, dark.WithAlpha(0.34f));
            p.Fill(area, Brush.Linear(float2.zero, new float2(900, 0), dark.WithAlpha(0.85f), dark.WithAlpha(0)));
            p.Fill(area, Brush.Linear(new float2(area.width, 0), new float2(area.width - 900, 0), dark.WithAlpha(0.85f), dark.WithAlpha(0)));
            p.Fill(area, Brush.Linear(float2.zero, new float2(0, 420), dark.WithAlpha(0.85f), dark.WithAlpha(0)));
            p.Fill(area, Brush.Linear(new float2(0, area.height), new float2(0, area.height - 450), dark.WithAlpha(0.95f), dark.WithAlpha(0)));
        }
    );

    public FinishMatchScreen()
    {
        (Level, Transition) = (ScreenLevel.Screen, appearance);
        redraw = AddModule(new RedrawModule(Redraw));
        Children =
        [
            content = new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Children =
                [
                    place = new PlaceView { ComesOverPicture = true, SecondsToAppear = 1f },
                    new Part
                    {
                        Width = Length.Fill,
                        Height = Length.Fill,
                        Background = edges,
                    },
                    matchResult = new MatchResultComponent
                    {
                        Anchor = Place.Top,
                        Offset = new float2(0, 36),
                        Transition = new Transition(0.5f, Ease.OutBack) { Shift = new float2(0, -160) },
                    },
                    new Row
                    {
                        Width = Length.Fill,
                        Margin = new Edges(Theme.Margin, 225),
                        Align = Place.Top,
                        Children =
                        [
                            .. (Part[])
                                [
                                    (players = [new PlayerComponent(isLeft: true), new PlayerComponent(isLeft: false)])[0],
                                    new Space(),
                                    new Column
                                    {
                                        Align = Place.TopRight,
                                        Gap = 18,
                                        Children = [players[1], reportButton],
                                    },
                                ],
                        ],
                    },
                    new Row
                    {
                        Anchor = Place.Bottom,
                        Width = Length.Fill,
                        Margin = Theme.Margin,
                        Gap = 40,
                        Align = Place.BottomLeft,
                        Children =
                        [
                            new Column
                            {
                                Width = Length.Fill,
                                Gap = 22,
                                Align = Place.BottomLeft,
                                Children =
                                [
                                    figures = new MatchFiguresComponent(),
                                    taskScroll = new ScrollView(
                                        tasks = new ListPart<TaskComponent>(static () => new TaskComponent { Width = 460 })
                                        {
                                            Arrangement = Arrangement.Row,
                                            Gap = 20,
                                        },
                                        ScrollAxes.Horizontal
                                    )
                                    {
                                        Height = 150,
                                    },
                                ],
                            },
                            new Button(Texts.ResultContinue)
                            {
                                Style = ButtonStyle.Main,
                                TextStyle = Theme.Title with { Size = 46 },
                                Width = 420,
                                Height = 140,
                                Radius = 24,
                                Pressed = Continue,
                            },
                        ],
                    },
                ],
            },
        ];
    }
}
