using Hollin.Desktop;

namespace Hollin.Screens.Tests;

public sealed class RepaintTests
{
    /// <summary>Whatever has changed, the window shows the same as if all of it had just been painted.</summary>
    [Fact]
    public void PaintingWhatChangedEqualsPaintingAll()
    {
        using var engine = new Engine();
        using var window = new GameWindow(engine, "test", new int2(800, 450), isVisible: false, vsync: false);
        using var stack = new ScreenStack(engine);
        engine.time.targetFrameRate = 0;
        var page = new Page();
        stack.Show(page, immediately: true);
        var random = new Random(5);
        for (int round = 0; round < 40; round++)
        {
            for (int i = 0; i < 4; i++)
            {
                page.ChangeSomething(random);
                window.RunFrame();
            }
            // Where the window keeps its picture, only the changes were drawn into it.
            byte[] changed = engine.drawing.kept == KeptPicture.Whole ? engine.gpu.ReadScreen().Pixels : Picture(engine);
            page.RepaintAll();
            engine.drawing.kept = KeptPicture.None;
            var whole = Picture(engine);
            Assert.Equal("", Difference(changed, whole, 800, $"Round {round}"));
        }
    }

    static byte[] Picture(Engine engine)
    {
        engine.RunFrame(0);
        return engine.gpu.ReadScreen().Pixels;
    }

    // Smooth edges may come out a shade lighter or darker when another piece is painted with them, and letters of a turned text
    // a fraction of a pixel beside.
    static string Difference(byte[] a, byte[] b, int width, string when)
    {
        const int shades = 24;
        var places = Enumerable.Range(0, a.Length).Where(i => Math.Abs(a[i] - b[i]) > shades).Select(static i => i / 4).Distinct().ToArray();
        return places.Length < 30 ? "" : $"{when}: {places.Length} pixels differ, the first at ({places[0] % width}, {places[0] / width})";
    }

    sealed class Page : Screen
    {
        readonly List<Part> parts = [];
        readonly ScrollView view;

        public Page()
        {
            (Background, Transition) = (Theme.Sea, null);
            for (int i = 0; i < 30; i++)
                parts.Add(Make(i));
            Add(
                new Flow
                {
                    Width = Length.Fill,
                    Gap = 12,
                    Children = [.. parts.Take(20)],
                }
            );
            Add(
                view = new ScrollView(new Column { Gap = 10, Children = [.. parts.Skip(20)] })
                {
                    Anchor = Place.BottomRight,
                    Width = 600,
                    Height = 400,
                    Background = Theme.Panel,
                }
            );
            Add(new Label("Over everything", Theme.Display) { Anchor = Place.Center });
        }

        public void ChangeSomething(Random random)
        {
            var part = parts[random.Next(parts.Count)];
            switch (random.Next(10))
            {
                case 0:
                    part.IsShown = !part.IsShown;
                    break;
                case 1:
                    part.Opacity = random.Next(4) / 3f;
                    break;
                case 2:
                    part.Rotation = random.Next(3) * 20;
                    break;
                case 3:
                    part.Scale = 0.8f + random.Next(5) * 0.1f;
                    break;
                case 4:
                    part.Shift = new float2(random.Next(-40, 40), random.Next(-40, 40));
                    break;
                case 5:
                    part.DrawOrder = random.Next(3);
                    break;
                case 6:
                    part.Gray = random.Next(2);
                    break;
                case 7:
                    view.MoveTo(new float2(0, random.Next(400)));
                    break;
                case 8:
                    (part.Width, part.Height) = (100 + random.Next(200), 40 + random.Next(80));
                    break;
                default:
                    part.Find<Label>()!.Text = $"{random.Next(100000)}";
                    break;
            }
        }

        static Part Make(int i) =>
            (i % 4) switch
            {
                0 => new Label($"Label {i}", Theme.Title),
                1 => new Row
                {
                    IsLayer = true,
                    Background = Theme.Tile,
                    Padding = 20,
                    Children = [new Icon("Castle"), new Label($"Layer {i}")],
                },
                2 => new Column
                {
                    Background = i % 8 == 2 ? Theme.Panel : null,
                    Padding = 24,
                    ClipsChildren = true,
                    Width = 220,
                    Children = [new Label($"Wide and clipped {i}") { MinWidth = 400 }, new ProgressBar { Value = 0.5f }],
                },
                _ => new Column
                {
                    Transition = Theme.PanelTransition,
                    Background = Theme.Well,
                    Padding = 16,
                    Children = [new Label($"Comes and goes {i}")],
                },
            };
    }
}
