namespace Hollin.Look.Tests;

public sealed class BattlePictureTests : IDisposable
{
    readonly Engine engine = new();
    readonly BattlePicture picture;

    public BattlePictureTests()
    {
        LookFiles.Register(engine.assets);
        picture = new BattlePicture(new Sceneprop("Camera").Add<Camera>());
        picture.LookAt(float2.zero, 42f);
    }

    public void Dispose()
    {
        picture.Dispose();
        engine.Dispose();
    }

    [Fact]
    public void ABattleInMotionAllocatesNothing()
    {
        var diorama = new Diorama(picture, engine.assets.Load<DioramaAsset>("look/dioramas/shore", picture));
        Play(diorama, frames: 30);
        Allocations.AssertNone(() => Play(diorama, frames: 30));
    }

    [Fact]
    public void RangesLieUnderTheFiguresAndArrowsOverThem()
    {
        var gpu = (HeadlessGpu)engine.gpu;
        picture.ShowGround(new GroundMap(20, 10, 5f));
        picture.Add("fighters/needler");
        foreach (int layer in (int[])[BattlePicture.arrowLayer, BattlePicture.groundLineLayer])
            new Sceneprop("Line") { layer = layer }
                .Add<LineRenderer>()
                .SetPositions([float3.zero, float3.right]);
        engine.RunFrame(0.016f);
        gpu.isRecording = true;
        engine.RunFrame(0.016f);
        // The figure is drawn twice: ink line, then itself. Plants don't hide lines.
        string[] parts = ["patch of ground", "quads", "needler", "needler", "quads"];
        Assert.Equal(parts, gpu.calls.Select(static call => call.mesh).Where(parts.Contains).TakeLast(parts.Length));
    }

    [Fact]
    public void DoorsOpenTowardsTheMiddleOfAStillBattle()
    {
        var diorama = new Diorama(picture, engine.assets.Load<DioramaAsset>("look/dioramas/duel", picture));
        var yard = engine.assets.Load<Modelling.ModelAsset>("buildings/yard", picture);
        foreach (var figure in diorama.buildings)
            if (figure.model == yard || figure.model == yard.mirrored)
                Assert.Same(figure.position.x < 0f ? yard.mirrored : yard, figure.model);
    }

    [Fact]
    public void RemovingAFigureKeepsTheOthers()
    {
        var gpu = (HeadlessGpu)engine.gpu;
        var figures = Enumerable.Range(0, 5).Select(i => picture.Add("fighters/needler")).ToArray();
        for (int i = 0; i < figures.Length; i++)
            figures[i].position.x = i;
        figures[1].Remove();
        figures[1].Remove();
        figures[4].Remove();
        figures[3].position.x = 1000f;

        gpu.isRecording = true;
        engine.RunFrame(0.016f);
        Assert.Equal([0f, 1f, 2f, 1000f, 4f], figures.Select(static f => f.position.x));
        Assert.Equal([false, true, false, false, true], figures.Select(static f => f.isRemoved));
        // Two are visible: shadows, ink lines and figures. The far shader is only built ahead.
        Assert.Equal([2, 2, 2], gpu.calls.Where(static c => c is { mesh: "needler", shader: not "figures, Picture, far" }).Select(static c => c.instances));
    }

    [Theory]
    [InlineData(0f, 60f)]
    // While night falls, light is updated more often.
    [InlineData(18f, 100f)]
    public void OnlyGroundThatFightersMoveOnIsLitInEachFrame(float secondsToNight, float most)
    {
        var gpu = (HeadlessGpu)engine.gpu;
        picture.ShowGround(new GroundMap(20, 10, 5f));
        picture.Add("buildings/hall").position.x = -20f;
        picture.ShowHour(Hour.Dusk);
        if (secondsToNight > 0f)
            picture.ShowHour(Hour.Night, secondsToNight);
        var walker = picture.Add("fighters/needler");
        picture.Add("fighters/needler").position.x = 20f;
        int lit = 0;
        for (int i = 0; i < 60; i++)
        {
            gpu.isRecording = i >= 30;
            walker.position.x = i * 0.1f;
            engine.RunFrame(0.016f);
        }
        foreach (var call in gpu.calls.Where(static call => call.mesh == "patch of ground" && !call.shader.Contains("Lit")))
            lit += call.instances;
        // Patches near the walker, and sometimes all 600, since clouds drift.
        Assert.InRange(lit / 30f, 1f, most);
    }

    [Fact]
    public void AFlashLightsAllOfTheGroundAroundItInEachFrame()
    {
        var gpu = (HeadlessGpu)engine.gpu;
        picture.ShowGround(new GroundMap(20, 10, 5f));
        picture.ShowHour(Hour.Night);
        for (int i = 0; i < 60; i++)
        {
            // As views do it, before the picture begins.
            if (i >= 45)
                picture.Show("altar-harm", new float3(2f, 0f, 2f), age: (i - 45) * 0.03f);
            gpu.calls.Clear();
            gpu.isRecording = i >= 30;
            engine.RunFrame(0.016f);
            bool isLitAnew = gpu.calls.Exists(static call => call is { mesh: "patch of ground", target: not "lit ground" } && !call.shader.Contains("Lit"));
            Assert.Equal(i >= 45, isLitAnew);
        }
    }

    [Fact]
    public void GroundIsPaintedOnceWhileTheCameraRests()
    {
        var gpu = (HeadlessGpu)engine.gpu;
        picture.ShowGround(new GroundMap(20, 10, 5f));
        gpu.isRecording = true;
        for (int i = 0; i < 60; i++)
        {
            // A camera shake.
            picture.LookAt(new float2(i < 20 ? i % 3 * 0.2f : 0f, 0f), 42f);
            engine.RunFrame(0.016f);
        }
        Assert.Equal(1, gpu.calls.Count(static c => c.shader == "ground paint"));
    }

    [Fact]
    public void KelpBendsAwayFromWalkingFigures()
    {
        var map = new GroundMap(10, 10, 5f);
        for (int i = 0; i < 100; i++)
            map[i % 10, i / 10] = GroundKind.Kelp;
        picture.ShowGround(map);
        var tuft = picture.meadow.all.MinBy(static figure => figure.position.lengthSquared)!;
        var walker = picture.Add("fighters/needler");
        walker.position = tuft.position + new float3(-1f, 0f, 0f);
        Walk(frames: 30);
        Assert.True(tuft.attack > 0.3f);
        Assert.Equal(math.PI / 2f, (tuft.aim + tuft.yaw + MathF.Tau) % MathF.Tau, 0.1f);
        walker.position.x += 50f;
        Walk(frames: 200);
        Assert.Equal(0f, tuft.attack);

        // Kelp is only drawn on maps that have it.
        var gpu = (HeadlessGpu)engine.gpu;
        gpu.isRecording = true;
        Walk(frames: 2);
        Assert.True(DrawsKelp());
        picture.ShowGround(new GroundMap(10, 10, 5f));
        Walk(frames: 2);
        Assert.False(DrawsKelp());

        bool DrawsKelp()
        {
            gpu.calls.Clear();
            Walk(frames: 1);
            return gpu.calls.Exists(call => call.mesh == tuft.model.name);
        }

        void Walk(int frames)
        {
            for (int i = 0; i < frames; i++)
                engine.RunFrame(0.016f);
        }
    }

    void Play(Diorama diorama, int frames)
    {
        var shot = picture.ShotOf("dart");
        for (int i = 0; i < frames; i++)
        {
            for (int k = 0; k < diorama.fighters.Count; k++)
            {
                var figure = diorama.fighters[k];
                figure.position.x += 0.01f;
                picture.Show(shot, figure.position, figure.position + float3.right * 9f, i / (float)frames, figure.side);
                picture.Show("stunned", figure, age: i * 0.016f);
                if (i % 10 == k % 10)
                    picture.Play("hit", figure, turn: 1f);
            }
            diorama.zones[0].progress = i / (float)frames;
            if (i % 10 == 0)
                picture.Play("burst", float3.zero);
            engine.RunFrame(0.016f);
        }
    }
}
