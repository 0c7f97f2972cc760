using Hollin;
using Hollin.Look;
using Hollin.Modelling;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The team, walking to the right. Only these figures are drawn anew.</summary>
public sealed class WalkingTeamView : TextureView, IEachFrame
{
    // Parts of the screen's height.
    const float top = 0.363f, height = 0.474f, shape = 2.656f;

    // Slower machines draw only every third step, so that all else stays smooth.
    const float slowFrame = 0.021f;

    GroupPicture? picture;
    float untilNext;

    public WalkingTeamView() => IsUpsideDown = true;

    /// <param name="models">Up to five; the first one goes in the middle.</param>
    public async Task Load(IReadOnlyList<string> models)
    {
        var engine = Engine.current;
        if (engine.gpu is HeadlessGpu || models.Count == 0)
            return;
        await engine.frame.NextFrame();
        int pixels = (int)(engine.gpu.screenSize.y * height);
        picture = Own(new GroupPicture(models.Select(model => engine.assets.Load<ModelAsset>(model, this)), Theme.Side[1], new int2((int)(pixels * shape), pixels), "look/groups/way-team"));
        Texture = picture.texture;
    }

    public void OnFrame(float seconds)
    {
        var canvas = Parent!.Size;
        (Width, Height, Offset) = (canvas.y * height * shape, canvas.y * height, new float2(0, canvas.y * top));
        if (picture == null || (untilNext -= seconds) > 0)
            return;
        untilNext = seconds > slowFrame ? seconds * 2.5f : 0;
        picture.Draw();
    }

    protected override void OnDeInit() => Texture = null;
}
