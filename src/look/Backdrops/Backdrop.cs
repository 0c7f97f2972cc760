namespace Hollin.Look;

/// <summary>
/// A background for screens, drawn once: a still battle, or only the sea. It is blurred, so that panels and texts on it are readable; darken it with
/// the screen's own colours.
/// </summary>
public sealed class Backdrop : IDisposable
{
    readonly RenderTarget target;

    Backdrop(int2 size) => target = new RenderTarget(size.x, size.y, name: "backdrop");

    /// <param name="diorama">A file of <c>content/look/dioramas/</c>. Drawing it takes a fraction of a second.</param>
    /// <param name="centre">What the camera looks at: x, and z as y.</param>
    /// <param name="blur">Pixels on a screen 1080 high: about 1 behind the main screen, 3 behind others.</param>
    public Backdrop(string diorama, int2 size, Hour hour, float2 centre, float halfHeight, float blur)
        : this(size)
    {
        var asset = AssetOf(diorama);
        var plan = new GroundPlan(Engine.current.assets.LoadLook(), asset.CreateGround());
        foreach (var _ in Steps(asset, plan, hour, centre, halfHeight, blur)) { }
    }

    /// <summary>Like the constructor, but without a long frame: a worker plans the place, then the backdrop is drawn in several frames.</summary>
    /// <param name="side">This side and side 1 swap their colours.</param>
    public static async Task<Backdrop> Draw(string diorama, int2 size, Hour hour, float2 centre, float halfHeight, float blur, int side = 1)
    {
        var engine = Engine.current;
        var (config, asset) = (engine.assets.LoadLook(), AssetOf(diorama));
        var plan = await Task.Run(() =>
        {
            foreach (var building in asset.buildings)
            foreach (var position in building.places)
                _ = asset.ModelOf(building, position).mesh;
            foreach (var crowd in asset.fighters)
                _ = crowd.model!.mesh;
            return new GroundPlan(config, asset.CreateGround());
        });
        var drawn = new Backdrop(size);
        foreach (var _ in drawn.Steps(asset, plan, hour, centre, halfHeight, blur, side))
            await engine.frame.NextFrame();
        return drawn;
    }

    /// <summary>Its lower row comes first, as in all pictures that the GPU has drawn.</summary>
    public Texture texture => target.color;

    /// <summary>A copy for further drawing, such as round corners or grey.</summary>
    public Picture ReadPicture() => target.ReadPicture();

    public void Dispose() => target.Dispose();

    static DioramaAsset AssetOf(string diorama) => Engine.current.assets.LoadForGood<DioramaAsset>($"look/dioramas/{diorama}");

    /// <summary>Draws the backdrop in steps. Each step may run in a frame of its own.</summary>
    IEnumerable<int> Steps(DioramaAsset asset, GroundPlan plan, Hour hour, float2 centre, float halfHeight, float blur, int side = 1)
    {
        var prop = new Sceneprop("Backdrop's camera");
        // A battle may begin or end between two steps.
        prop.SurviveSceneLoads();
        var camera = prop.Add<Camera>(c => (c.enabled, c.target) = (false, target));
        using (var picture = new BattlePicture(camera))
        {
            picture.LookAt(centre, halfHeight);
            picture.ShowHour(hour);
            yield return 0;
            var people = new Diorama(picture, asset, plan);
            foreach (var figure in people.buildings.Concat(people.fighters))
                figure.side =
                    figure.side == 1 ? side
                    : figure.side == side ? 1
                    : figure.side;
            yield return 1;
            picture.PaintGround();
            yield return 2;
            camera.Draw();
        }
        prop.Destroy();
        yield return 3;
        Blur(blur * target.height / 1080f);
    }

    void Blur(float pixels)
    {
        if (pixels <= 0f)
            return;
        var shader = SharedPrograms.Get(
            "blur",
            static () =>
                new Shader(
                    "blur",
                    Blitter.vertexSource,
                    """
                    #version 330
                    in vec2 uv; out vec4 result;
                    uniform sampler2D picture;
                    uniform vec2 step;                  // one pixel of the blur, along one axis
                    void main()
                    {
                        vec4 sum = vec4(0.0);
                        float weights = 0.0;
                        for (int i = -6; i <= 6; i++)
                        {
                            float weight = exp(-float(i * i) / 8.0);
                            sum += weight * texture(picture, uv + step * float(i));
                            weights += weight;
                        }
                        result = sum / weights;
                    }
                    """
                )
        );
        using var between = new RenderTarget(target.width, target.height, withDepth: false, name: "backdrop, half blurred");
        // Thirteen samples cover three times the blur to each side.
        shader.Set("step", new float2(pixels * 0.5f / target.width, 0f));
        Engine.current.drawing.Blit(target.color, between, shader);
        shader.Set("step", new float2(0f, pixels * 0.5f / target.height));
        Engine.current.drawing.Blit(between.color, target, shader);
        Engine.current.gpu.SetTarget(null);
    }
}
