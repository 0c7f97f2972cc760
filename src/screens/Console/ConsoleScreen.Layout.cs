namespace Hollin.Screens;

partial class ConsoleScreen
{
    readonly EndlessList<Label> lines;
    readonly ListPart<Button> links,
        suggestions;
    readonly TextInput input;
    readonly Label folderName;
    readonly Button back;

    // Measures lines that aren't on the screen.
    readonly Label sample = new(style: Theme.Code) { IsRich = false };

    public ConsoleScreen()
    {
        (Level, Transition) = (ScreenLevel.Console, new Transition(Theme.PanelTime) { Shift = new float2(0, -80) });
        (Background, Padding, TakesPointer) = (new Look(static (p, area) => p.Fill(area, Color.Hex("06121A").WithAlpha(0.94f))), 30, true);
        Add(
            new Row
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Gap = 24,
                Align = Place.TopLeft,
                Children =
                [
                    new Column
                    {
                        Width = Length.Fill,
                        Height = Length.Fill,
                        Gap = 12,
                        Children =
                        [
                            lines = new EndlessList<Label>(static () => new Label(style: Theme.Code) { IsRich = false }) { Height = Length.Fill },
                            suggestions = new ListPart<Button>(MakeSuggestion)
                            {
                                Arrangement = Arrangement.Flow,
                                Gap = 8,
                                Width = Length.Fill,
                            },
                            input = new TextInput
                            {
                                Width = Length.Fill,
                                TextStyle = Theme.Code,
                                Placeholder = "Type a command, or \"help\"",
                                Allows = static c => c != '`',
                                Keys = TakeKeys,
                                Changed = Suggest,
                                Submitted = Submit,
                            },
                        ],
                    },
                    new Column
                    {
                        Width = 560,
                        Height = Length.Fill,
                        Gap = 14,
                        Children =
                        [
                            new Row
                            {
                                Gap = 16,
                                MinHeight = 70,
                                Children = [back = new Button(icon: "ArrowLeftThick") { Pressed = LeaveFolder }, folderName = new Label(style: Theme.Heading)],
                            },
                            new ScrollView(links = new ListPart<Button>(MakeLink) { Arrangement = Arrangement.Grid(2), Gap = 10 }) { Height = Length.Fill },
                        ],
                    },
                ],
            }
        );
    }

    static Button MakeSuggestion() =>
        new()
        {
            TextStyle = Theme.Code,
            MinHeight = 44,
            Padding = new Edges(14, 4, 14, 10),
        };

    static Button MakeLink() =>
        new()
        {
            Width = Length.Fill,
            MinHeight = 56,
            TextStyle = Theme.Body,
            Padding = new Edges(14, 6, 14, 12),
        };
}
