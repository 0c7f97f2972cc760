namespace Hollin.Tests;

public sealed class SoundTests : IDisposable
{
    readonly ContentFixture content = new(
        ("sounds/beep.json", """{ "seconds": 0.2, "volume": 1, "mostAtOnce": 2, "layers": [{ "seconds": 0.2, "fall": 0 }] }"""),
        ("sounds/hum.json", """{ "seconds": 0.1, "loop": true, "bus": "Bus:/MUSIC", "layers": [{ "seconds": 0.1, "fall": 0, "attack": 0, "release": 0 }] }"""),
        ("sounds/wind.json", """{ "seconds": 0.1, "loop": true, "layers": [{ "seconds": 0.1, "fall": 0 }] }""")
    );
    readonly Engine engine = new();
    readonly RecordingOutput recording = new();

    public SoundTests()
    {
        engine.assets.folder = content.assets.folder;
        engine.sounds.output = recording;
        engine.sounds.SetListener(float3.zero, reach: 10);
        engine.RunUntil(engine.sounds.Prepare(["beep", "hum"]));
    }

    public void Dispose()
    {
        engine.Dispose();
        content.Dispose();
    }

    (float left, float right) Loudness(float seconds)
    {
        int before = recording.samples.Count;
        engine.RunFrame(seconds);
        var heard = recording.samples.Skip(before).Select(MathF.Abs).ToArray();
        return (heard.Where((_, i) => i % 2 == 0).Max(), heard.Where((_, i) => i % 2 == 1).Max());
    }

    PlayingSound Play(string name, float3? at = null) => engine.sounds.Play(new SoundRef(name), at)!;

    [Fact]
    public void ASoundIsPositionalAndEndsAutomatically()
    {
        var sound = Play("beep", new float3(8, 0, 0));
        var (left, right) = Loudness(0.1f);
        Assert.InRange(left, 0.1f, right * 0.7f);
        Assert.True(sound.isPlaying);
        Loudness(0.15f);
        Assert.False(sound.isPlaying);
        Assert.Equal((0f, 0f), Loudness(0.1f));
        Play("beep", new float3(0, 0, 31));
        Assert.Equal((0f, 0f), Loudness(0.1f));
    }

    [Fact]
    public void BusesChangeTheVolumeOfTheirSoundsAndStopsFadeOut()
    {
        var hum = Play("hum");
        float full = Loudness(0.5f).left;
        engine.sounds.Bus(SoundBus.effects).volume = 0;
        engine.sounds.Bus(SoundBus.music).volume = 0.5f;
        engine.sounds.Bus(SoundBus.master).volume = 0.5f;
        Loudness(0.1f);
        Assert.InRange(Loudness(0.1f).left / full, 0.2f, 0.3f);
        hum.Stop();
        Loudness(0.1f);
        Assert.Equal(0f, Loudness(0.1f).left);
    }

    [Fact]
    public void TooManySoundsEndTheOldestAndUnknownNamesAreSilent()
    {
        var sounds = new[] { Play("beep"), Play("beep"), Play("beep") };
        Assert.Equal([false, true, true], sounds.Select(s => s.isPlaying));
        Assert.Null(new SoundRef("beeep").Play());
        Assert.Null(default(SoundRef).Play());
        Assert.Contains("beeep", Assert.Single(LoggedErrors.Take()));
    }

    [Fact]
    public void WithoutADeviceSoundsStillEndInTime()
    {
        engine.sounds.output = new SilentOutput();
        var sound = engine.sounds.Play(new SoundRef("beep"))!;
        engine.RunFrame(0.1f);
        Assert.True(sound.isPlaying);
        engine.RunFrame(0.2f);
        Assert.False(sound.isPlaying);
    }

    [Fact]
    public void SoundsStartedWithoutADeviceAreHeardOnceThereIsOne()
    {
        engine.sounds.output = new SilentOutput();
        Play("wind");
        engine.RunFrame(0.1f);
        engine.sounds.output = recording;
        Assert.True(SpinWait.SpinUntil(() => Loudness(0.05f).left > 0f, TimeSpan.FromSeconds(60)));
    }
}
