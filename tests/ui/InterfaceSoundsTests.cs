using Hollin;
using Hollin.Screens;

namespace Orrery.UI.Tests;

public sealed class InterfaceSoundsTests : IDisposable
{
    readonly SamplePlayer player = new();

    public void Dispose() => player.Dispose();

    [Fact]
    public void ButtonsAndWindowsAreHeard()
    {
        var test = player.test;
        var recording = new RecordingOutput();
        test.Engine.sounds.output = recording;
        using var sounds = new InterfaceSounds(test.Screens);
        test.Engine.RunUntil(test.Engine.sounds.Prepare(["click", "hover", "open", "close", "back"]));
        var button = new Button(icon: "Cog");
        test.Open(button);
        test.Run(1);
        int heard = Loud();
        test.Run(0.5f);
        Assert.Equal(heard, Loud());
        button.Press();
        test.Run(0.5f);
        Assert.True(Loud() > heard);

        int Loud() => recording.samples.Count(static sample => Math.Abs(sample) > 0.0005f);
    }
}
