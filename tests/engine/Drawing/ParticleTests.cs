namespace Hollin.Tests;

public sealed class ParticleTests : IDisposable
{
    readonly Engine engine = new();

    public void Dispose() => engine.Dispose();

    [Fact]
    public void OneSeedGivesTheSameParticlesHoweverTheTimeIsCut()
    {
        var jumped = Make(simulated: 1.5f);
        var played = Make();
        played.Play();
        jumped.prop.SetActive(false);
        for (int i = 0; i < 45; i++)
            engine.RunFrame(1f / 30f);
        Assert.NotEmpty(jumped.live.ToArray());
        Assert.Equal(played.live.ToArray(), jumped.live.ToArray());
    }

    [Fact]
    public void StopAndClearReachTheChildren()
    {
        var parent = Make();
        var child = Make();
        child.prop.SetParent(parent.prop);
        parent.Simulate(0.5f);
        Assert.True(child.liveCount > 0);
        parent.Stop();
        parent.Clear();
        engine.RunFrame(0.1f);
        Assert.False(parent.isAlive || child.isAlive);
        child.Emit(7);
        Assert.Equal(7, child.liveCount);
    }

    static ParticleSystem Make(float simulated = 0f)
    {
        var system = new Sceneprop("particles").Add<ParticleSystem>(p =>
        {
            (p.hasAutomaticSeed, p.seed) = (false, 42);
            p.settings = new ParticleSettings
            {
                playsByItself = false,
                isLooping = true,
                rate = 30f,
                drag = 0.5f,
                bursts = [new ParticleBurst(0.2f, 5)],
            };
        });
        if (simulated > 0f)
            system.Simulate(simulated);
        return system;
    }
}
