using Hollin.Modelling;

namespace Hollin.Look;

/// <summary>All figures, one batch for each model, and the programs that draw them.</summary>
sealed class FigurePass(LookFrame frame) : IDisposable
{
    static readonly DrawState shadows = new(BlendMode.Premultiplied, depthTest: false, depthWrite: false);

    readonly Dictionary<ModelAsset, FigureBatch> byModel = [];
    readonly List<FigureBatch> batches = [];
    readonly Shader?[] shaders = new Shader?[5];

    public FigureBatch BatchOf(ModelAsset model)
    {
        if (byModel.TryGetValue(model, out var batch))
            return batch;
        byModel[model] = batch = new FigureBatch(model, frame);
        batches.Add(batch);
        return batch;
    }

    public List<FigureBatch> all => batches;

    public void RemoveAll()
    {
        foreach (var batch in batches)
            batch.RemoveAll();
    }

    public void Gather()
    {
        foreach (var batch in batches)
            batch.Gather();
    }

    public void DrawShadows() => Draw(FigureShader.Pass.Shadow, null, shadows, withScenery: false);

    public void DrawInk(Texture well) => Draw(FigureShader.Pass.Ink, well, DrawState.opaque, withScenery: false);

    public void DrawPicture(Texture well, FigureShader.Pass pass = FigureShader.Pass.Picture) => Draw(pass, well, DrawState.opaque, withScenery: true);

    public void Dispose()
    {
        foreach (var batch in batches)
            batch.Dispose();
        foreach (var shader in shaders)
            shader?.Dispose();
    }

    void Draw(FigureShader.Pass pass, Texture? well, in DrawState state, bool withScenery)
    {
        var shader = shaders[(int)pass] ??= FigureShader.Create(pass);
        frame.ApplyTo(shader);
        shader.Set("lean", frame.lean);
        shader.Set("inkWidth", frame.inkPixels / frame.pixelsPerUnit);
        shader.Set("sides", frame.sideColors);
        if (well != null)
            shader.Set("well", well);
        if (pass == FigureShader.Pass.Shaded)
            shader.Set("pixel", new float2(1f / frame.pixels.x, 1f / frame.pixels.y));
        foreach (var batch in batches)
            if (withScenery || !batch.model.isScenery)
                batch.Draw(shader, state);
    }
}
