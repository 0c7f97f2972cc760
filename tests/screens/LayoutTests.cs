using Hollin.Screens.Testing;

namespace Hollin.Screens.Tests;

public sealed class LayoutTests : IDisposable
{
    readonly ScreenTester test = new(new int2(2400, 1350));

    public void Dispose() => test.Dispose();

    [Theory]
    [InlineData(960, 540, 0.4f, 2400, 1350)]
    [InlineData(1280, 720, 0.5333f, 2400, 1350)]
    [InlineData(1024, 768, 0.4267f, 2400, 1800)]
    [InlineData(2560, 1080, 0.8f, 3200, 1350)]
    [InlineData(3840, 2160, 1.6f, 2400, 1350)]
    [InlineData(5120, 1440, 1.0667f, 4800, 1350)]
    public void EveryWindowHoldsTheDesignSize(int width, int height, float scale, float canvasWidth, float canvasHeight)
    {
        var screen = test.Open(new Part());
        ((HeadlessGpu)test.Engine.gpu).screenSize = new int2(width, height);
        test.Frame();
        Assert.Equal(scale, test.Screens.PixelsPerUnit, 0.001f);
        Assert.Equal(canvasWidth, screen.Size.x, 1f);
        Assert.Equal(canvasHeight, screen.Size.y, 1f);
    }

    [Fact]
    public void ARowIsAsHighAsItsWrappedText()
    {
        var label = new Label("Some words that need more than one line beside a wide neighbour") { Width = Length.Fill };
        Row first = new() { Width = 500, Children = [label, new Part { Width = 300, Height = 10 }] },
            second = new() { Width = 500, Children = [new Part { Width = 10, Height = 10 }] };
        test.Open(new Column { Children = [first, second] });
        Assert.Equal(200, label.Size.x, 1f);
        Assert.Equal(label.PreferredSize(label.Text.ToString(), 200).y, first.Size.y, 1f);
        Assert.True(second.Bounds.y >= label.ScreenBounds.yMax - first.ScreenBounds.y);
    }

    /// <summary>Widths of three children in a row of 600 with gaps of 20: a number is fixed, f shares the rest, h is hidden.</summary>
    [Theory]
    [InlineData("100 200 50", "0+100 120+200 340+50")]
    [InlineData("100 f 50", "0+100 120+410 550+50")]
    [InlineData("f 100 f", "0+230 250+100 370+230")]
    [InlineData("100 h 50", "0+100 120+50")]
    [InlineData("500 f 200", "0+500 520+0 540+200")]
    public void ARowSharesTheRemainingWidth(string widths, string expected)
    {
        Part[] children =
        [
            .. widths
                .Split(' ')
                .Select(static w => new Part
                {
                    Height = 10,
                    IsShown = w != "h",
                    Width = w switch
                    {
                        "f" => Length.Fill,
                        "h" => 100,
                        _ => float.Parse(w, System.Globalization.CultureInfo.InvariantCulture),
                    },
                }),
        ];
        test.Open(
            new Row
            {
                Width = 600,
                Gap = 20,
                Children = children,
            }
        );
        Assert.Equal(expected, string.Join(' ', children.Where(static c => c.IsOnScreen).Select(static c => $"{c.Bounds.x}+{c.Bounds.width}")));
    }

    [Fact]
    public void ColumnIsAsLargeAsItsContentAndTextBreaksWithinIt()
    {
        // Without a window a letter of size 20 is 10 wide and a line 25 high.
        var text = new Label("ten letter words break", Theme.Code with { Size = 20 }) { Width = Length.Fill };
        var column = new Column
        {
            Width = 110,
            Padding = 5,
            Gap = 4,
            Children = [text, new Part { Width = 30, Height = 40 }],
        };
        test.Open(column);
        Assert.Equal(3 * 25 + 4 + 40 + 10, column.Size.y);
        Assert.Equal(new Rect(5, 84, 30, 40), column.Children[1].Bounds);
    }

    [Theory]
    [InlineData(false, 150)]
    [InlineData(true, 110)]
    public void BalancedTextLeavesNoWordAlone(bool isBalanced, float widest)
    {
        // Without a window a letter of size 20 is 10 wide.
        var label = new Label("three words and one", Theme.Code with { Size = 20 }) { IsBalanced = isBalanced };
        Assert.Equal(widest, label.Measure(new float2(158, 1000)).x, 0.1f);
    }

    [Fact]
    public void AnchoredPartsKeepToTheirCorner()
    {
        var corner = new Part
        {
            Width = 100,
            Height = 50,
            Anchor = Place.BottomRight,
            Margin = 45,
        };
        var middle = new Part
        {
            Width = 100,
            Height = 50,
            Anchor = Place.Center,
            Offset = new float2(10, 0),
        };
        test.Open(corner, middle);
        Assert.Equal(new Rect(2400 - 145, 1350 - 95, 100, 50), corner.Bounds);
        Assert.Equal(new Rect(1160, 650, 100, 50), middle.Bounds);
    }

    [Theory]
    [InlineData(5, "0,0 100,0 200,0 50,30 150,30")]
    [InlineData(3, "0,0 100,0 200,0")]
    [InlineData(1, "100,0")]
    public void FlowCentresItsLastLine(int count, string expected)
    {
        var flow = new Flow
        {
            Width = 300,
            Align = Place.Top,
            Children = [.. Enumerable.Range(0, count).Select(static _ => new Part { Width = 100, Height = 30 })],
        };
        test.Open(flow);
        Assert.Equal(expected, string.Join(' ', flow.Children.Select(static c => $"{c.Bounds.x},{c.Bounds.y}")));
    }

    [Fact]
    public void FlowKeepsItsLineWhenItsParentIsRoundedToWholePixels()
    {
        var last = new Part { Width = 100.9f, Height = 30 };
        test.Open(new Column { Anchor = Place.Top, Children = [new Flow { Children = [new Part { Width = 100, Height = 30 }, last] }] });
        Assert.Equal(0, last.Bounds.y);
    }

    [Fact]
    public void HigherOrderLiesOnTopWithoutMovingInTheRow()
    {
        Part Make(int order) =>
            new()
            {
                Width = 100,
                Height = 100,
                Scale = 1.5f,
                TakesPointer = true,
                DrawOrder = order,
            };
        Part first = Make(1),
            second = Make(0);
        test.Open(new Row { Children = [first, second] });
        Assert.Equal(100, second.Bounds.x);
        Assert.Same(first, test.Screens.PartAt(new float2(110, 50)));
        first.DrawOrder = -1;
        Assert.Same(second, test.Screens.PartAt(new float2(90, 50)));
    }

    [Fact]
    public void TurnedAndScaledPartIsFoundWhereItIsDrawn()
    {
        var part = new Part
        {
            Width = 100,
            Height = 20,
            Offset = new float2(500, 500),
            Rotation = 90,
            Scale = 2,
            TakesPointer = true,
        };
        test.Open(part);
        Assert.Same(part, test.Screens.PartAt(new float2(550, 420)));
        Assert.NotSame(part, test.Screens.PartAt(new float2(620, 510)));
    }
}
