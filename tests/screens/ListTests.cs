using Hollin.Screens.Testing;

namespace Hollin.Screens.Tests;

public sealed class ListTests : IDisposable
{
    readonly ScreenTester test = new(new int2(2400, 1350));

    public void Dispose() => test.Dispose();

    [Fact]
    public void ListReusesItsItems()
    {
        int made = 0;
        var list = new ListPart<Item>(() => new Item { Number = made++ }) { Arrangement = Arrangement.Row };
        test.Open(list);
        string Fill(int count)
        {
            list.SetItems(count, static (item, i) => item.Text = $"{i}");
            test.Frame();
            return string.Join(' ', list.Items.Select(static i => $"{i.Number}:{i.Text}"));
        }
        Assert.Equal("0:0 1:1 2:2", Fill(3));
        Assert.Equal("0:0", Fill(1));
        Assert.Equal("0:0 1:1 2:2 3:3", Fill(4));
        Assert.Equal("", Fill(0));
        Assert.Equal(4, made);
        Assert.Equal(2, ((Item)list.Children[2]).Returns);
    }

    [Fact]
    public void AnEndlessListKeepsOnlyVisibleItems()
    {
        int made = 0;
        var list = new EndlessList<Label>(() =>
        {
            made++;
            return new Label();
        });
        list.SetItems(10_000, 100, static (row, i) => row.Text = $"Row {i}");
        test.Open(list);
        Assert.True(test.Sees("Row 0"));
        Assert.False(test.Sees("Row 15"));
        for (int i = 0; i < 200; i++)
        {
            list.MoveTo(new float2(0, i * 4990));
            test.Frame();
            Assert.Equal(Math.Min(9999, i * 4990 / 100), list.Visible.Keys.Min());
        }
        list.ScrollTo(9_999);
        test.Frame();
        Assert.Equal(new Rect(0, 1250, 2400, 100), list.Visible[9_999].ScreenBounds);
        Assert.InRange(made, 14, 17);
    }

    [Fact]
    public void ItemsAreFilledBeforeTheyAreShown()
    {
        var list = new ListPart<Item>(static () => new Item());
        var endless = new EndlessList<Item>(static () => new Item());
        test.Open(list, endless);
        list.SetItems(2, static (item, i) => item.Text = $"a{i}");
        list.SetItems(1, static (item, i) => item.Text = $"b{i}");
        list.SetItems(2, static (item, i) => item.Text = $"c{i}");
        endless.SetItems(1, 100, static (item, i) => item.Text = "row");
        test.Frame();
        Assert.Equal(["a1", "c1"], list.Items[1].SeenWhenShown);
        Assert.Equal(["row"], endless.Visible[0].SeenWhenShown);
    }

    [Fact]
    public void PaddingSurroundsScrolledContent()
    {
        var list = new EndlessList<Label>(static () => new Label()) { Padding = new Edges(10, 50, 0, 30), Reach = 120 };
        list.SetItems(100, 100, static (_, _) => { });
        test.Open(list);
        Assert.Equal(new Rect(10, 50, 2390, 100), list.Visible[0].ScreenBounds);
        Assert.Equal(14, list.Visible.Keys.Max());
        list.MoveTo(new float2(0, float.MaxValue));
        test.Frame();
        Assert.Equal(1350 - 30, list.Visible[99].ScreenBounds.yMax);
    }

    [Fact]
    public void PressSurvivesARefreshOfItsList()
    {
        var pressed = new List<int>();
        var list = new EndlessList<Button>(static () => new Button());
        void Refresh() => list.SetItems(100, 80, (row, i) => row.Pressed = () => pressed.Add(i));
        Refresh();
        test.Open(list);
        test.PointTo(list.Visible[3].ScreenBounds.center);
        test.Engine.input.FeedMouseButton(0, true);
        test.Frame();
        Refresh();
        test.Engine.input.FeedMouseButton(0, false);
        test.Frame();
        Assert.Equal([3], pressed);
    }

    [Fact]
    public void KeysScrollToWhatTheySelect()
    {
        var view = new ScrollView(new Column { Children = [.. Enumerable.Range(0, 40).Select(static i => new Button($"{i}") { Height = 100 })] });
        test.Open(view);
        for (int i = 0; i < 30; i++)
            test.PressKeys(Key.Tab);
        test.Run(1);
        Assert.Same(test.Find<Button>("29"), test.Screens.Selected);
        Assert.InRange(test.Screens.Selected!.ScreenBounds.yMax, 100, 1351);
    }

    [Fact]
    public void ScrollViewTakesADragFromTheButtonUnderIt()
    {
        int presses = 0;
        var view = new ScrollView(
            new Column { Children = [.. Enumerable.Range(0, 40).Select(i => new Button($"{i}") { Height = 100, Pressed = () => presses++ })] }
        );
        test.Open(view);
        test.Drag(new float2(300, 700), new float2(0, -400));
        Assert.InRange(view.Position.y, 390, 600);
        test.Run(3);
        Assert.Equal(float2.zero, view.Velocity);
        test.Wheel(view, 100);
        test.Run(1);
        Assert.Equal(0, view.Position.y);
        Assert.Equal(0, presses);
        test.Press("3");
        Assert.Equal(1, presses);
    }

    [Fact]
    public void CarouselStopsAtPages()
    {
        var pages = new List<int>();
        var carousel = new Carousel(new Part(), new Part(), new Part());
        carousel.PageChanged += pages.Add;
        test.Open(carousel);
        test.Drag(new float2(1500, 500), new float2(-300, 0));
        test.Run(1);
        Assert.Equal(2400, carousel.Position.x, 1f);
        carousel.Page = 2;
        test.Run(1);
        Assert.Equal([1, 2], pages);
    }

    sealed class Item : Label
    {
        public int Number { get; init; }
        public int Returns { get; private set; }

        public List<string> SeenWhenShown { get; } = [];

        protected override void OnShowBegin() => SeenWhenShown.Add(Text);

        protected override void OnReturnToPool() => Returns++;
    }
}
