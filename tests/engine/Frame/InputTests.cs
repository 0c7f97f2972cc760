namespace Hollin.Tests;

public sealed class InputTests
{
    [Fact]
    public void PressesLastOneFrameAndTouchesGoBeforeMouseButtons()
    {
        using var engine = new Engine();
        var input = engine.input;
        input.FeedMouse(new float2(1, 2));
        input.FeedMouseButton(1, true);
        input.FeedTouches([new Touch(7, new float2(3, 4), TouchPhase.Began)]);
        Assert.True(input.PointerDown(0) && input.PointerHeld(0) && input.PointerDown(1));
        Assert.Equal((new float2(3, 4), new float2(1, 2)), (input.PointerPosition(0), input.PointerPosition(1)));
        engine.RunFrame(0);
        Assert.True(input.PointerHeld(0) && !input.PointerDown(0) && input.PointerHeld(1) && !input.PointerDown(1));
        input.FeedTouches([new Touch(7, float2.zero, TouchPhase.Cancelled)]);
        Assert.True(input.PointerUp(0) && !input.PointerHeld(0));
        input.ReleaseAll();
        Assert.True(input.PointerUp(1));
        engine.RunFrame(0);
        Assert.False(input.PointerUp(0) || input.PointerUp(1));
    }
}
