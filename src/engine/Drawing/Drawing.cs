namespace Hollin;

/// <summary>Draws the frame: every camera in its order, then what lies over the finished picture.</summary>
public sealed partial class Drawing : IDisposable
{
    readonly Engine engine;
    readonly List<Camera> cameraList = [];
    readonly ChangedPlaces changes = new(most: 48);
    RenderTarget? scaled;
    Blitter? blitter;
    QuadBatch? overlay;
    Sheet? sheet;
    Camera? keptCamera;
    bool hasScene,
        isSceneWhole;

    internal Drawing(Engine engine) => this.engine = engine;

    /// <summary>The cameras that draw, lowest depth first.</summary>
    public IReadOnlyList<Camera> cameras => cameraList;

    /// <summary>The first camera that draws into the window, or null.</summary>
    public Camera? mainCamera => cameraList.Find(static c => c.target == null);

    /// <summary>Width and height of the scene's picture compared with the window's, 0.25 to 2. Twice the size smooths all edges. The overlay stays
    /// sharp.</summary>
    public float2 renderScale { get; set; } = new(1, 1);

    /// <summary>
    /// Width and height, compared with the usual ones, of the picture of a scene to which nobody pays attention, such as behind a
    /// menu. It moves with <see cref="GameTime.calmNow"/> only, while the overlay follows each change. Null, the usual, draws a new
    /// one for each frame.
    /// </summary>
    public float? restScale { get; set; }

    /// <summary>Each frame shows a new picture of the scene: somebody plays.</summary>
    public bool isSceneLive => hasScene && restScale == null;

    /// <summary>What the window still holds of the frame before; whoever shows the frames sets it for each.</summary>
    public KeptPicture kept { get; set; }

    /// <summary>False when the last frame would have shown what the window shows already.</summary>
    public bool hasNewPicture { get; private set; }

    /// <summary>What cameras without a target draw, in real pixels.</summary>
    public int2 sceneSize
    {
        get
        {
            var full = engine.gpu.screenSize;
            float rest = restScale ?? 1f;
            return new int2(Scale(full.x, renderScale.x * rest), Scale(full.y, renderScale.y * rest));
        }
    }

    /// <summary>Keeps what the cameras have drawn into the window, for <see cref="scenePicture"/>. Costs one more pass.</summary>
    public bool keepsScene { get; set; }

    /// <summary>The finished scene without the overlay: for blurred backgrounds and the like. Nothing unless it is kept.</summary>
    public Texture? scenePicture => keepsScene ? scaled?.color : null;

    /// <summary>Where cameras without a target draw; null stands for the window.</summary>
    public RenderTarget? sceneTarget => isApart ? scaled : null;

    /// <summary>Targets that are needed for a while only.</summary>
    public TargetPool targets { get; } = new();

    public LayerNames layers { get; } = new();

    /// <summary>
    /// Over the finished picture, in the window's real pixels from the upper left corner. Handlers run in the order in
    /// which they were added.
    /// </summary>
    public event Action<QuadBatch>? Overlay;

    /// <summary>Copies a texture over a whole target (null: the window), through a shader of its own when one is given.</summary>
    /// <param name="shader">Gets <c>in vec2 uv</c> and the source as <c>uniform sampler2D picture</c>; see <see cref="Blitter.vertexSource"/>.</param>
    /// <param name="clip">Only there, in the target's whole pixels from its upper left corner; null copies all.</param>
    public void Blit(Texture source, RenderTarget? into, Shader? shader = null, Rect? clip = null) =>
        (blitter ??= new Blitter()).Draw(engine.gpu, source, into, shader, clip);

    /// <summary>Copies a texture into some columns of a target.</summary>
    public void Blit(Texture source, RenderTarget into, int firstColumn, int columns) =>
        (blitter ??= new Blitter()).Draw(engine.gpu, source, into, columns: (firstColumn, columns));

    /// <inheritdoc cref="Blit(Texture, RenderTarget, Shader, Rect?)"/>
    public void Blit(Texture source, RenderTarget? into, Material material)
    {
        material.values.ApplyTo(material.shader);
        Blit(source, into, material.shader);
    }

    public void Dispose()
    {
        scaled?.Dispose();
        sheet?.Dispose();
        sheet = null;
        blitter?.Dispose();
        overlay?.Dispose();
        targets.Dispose();
        context?.Dispose();
        context = null;
        scaled = null;
        blitter = null;
        overlay = null;
    }

    internal void Add(Camera camera) => cameraList.Add(camera);

    internal void Remove(Camera camera) => cameraList.Remove(camera);

    internal void DrawFrame()
    {
        hasNewPicture = true;
        SortCameras();
        bool hadScene = hasScene;
        var main = mainCamera;
        hasScene = main != null;
        bool isNewScene = DrawCameras(hadScene);
        overlay ??= new QuadBatch();
        PrepareSheet();
        overlay.Begin(sheet?.pixels ?? QuadBatch.Pixels(engine.gpu.screenSize), DrawState.overlay);
        Overlay?.Invoke(overlay);
        changes.Clear();
        if (isNewScene && !isSceneWhole)
            AddSceneChanges(main!.changes);
        bool isKept = kept != KeptPicture.None && !(isNewScene && isSceneWhole) && hasScene == hadScene && overlay.FindChanges(changes);
        hasNewPicture = !isKept || changes.count > 0;
        if (!hasNewPicture)
        {
            overlay.EndWithoutDrawing();
            return;
        }
        var places = isKept ? changes : null;
        if (sheet != null)
        {
            sheet.Show(engine.gpu, hasScene ? scaled!.color : null, overlay, places);
            return;
        }
        if (!isNewScene || isApart)
            DrawBelowOverlay();
        engine.gpu.SetTarget(null);
        overlay.EndAndKeep(null);
    }

    void PrepareSheet()
    {
        if (!engine.gpu.isSoftware || sheet?.size == engine.gpu.screenSize)
            return;
        sheet?.Dispose();
        sheet = new Sheet(engine.gpu.screenSize);
        kept = KeptPicture.None;
    }

    /// <returns>Whether the scene has a new picture.</returns>
    bool DrawCameras(bool hadScene)
    {
        if (isApart && scaled?.size != sceneSize)
        {
            // PERF: a menu's smaller scene comes and goes, and room for the usual one takes a software renderer 18 ms.
            if (scaled != null)
                targets.GiveBack(scaled);
            scaled = targets.Take(sceneSize.x, sceneSize.y);
            keptCamera = null;
            hadScene = false;
        }
        bool isDue = hasScene && (restScale == null || !hadScene || engine.time.calmDelta > 0f);
        isSceneWhole = false;
        for (int i = 0; i < cameraList.Count; i++)
            if (isDue || cameraList[i].target != null)
                Draw(cameraList[i]);
        return isDue;
    }

    void AddSceneChanges(ChangedPlaces inScene)
    {
        var scale = new float2(engine.gpu.screenSize.x / (float)sceneSize.x, engine.gpu.screenSize.y / (float)sceneSize.y);
        foreach (var place in inScene)
            changes.Add(new Rect(place.x * scale.x, place.y * scale.y, place.width * scale.x, place.height * scale.y));
    }

    void DrawBelowOverlay()
    {
        if (hasScene)
        {
            (blitter ??= new Blitter()).Draw(engine.gpu, scaled!.color, null);
            return;
        }
        engine.gpu.SetTarget(null);
        engine.gpu.Clear(Color.black);
    }

    internal void Draw(Camera camera)
    {
        bool isInScene = camera.target == null;
        camera.keepsPicture = isInScene && isApart;
        camera.hasKeptPicture = camera.keepsPicture && !keepsScene && keptCamera == camera;
        camera.drawsOnKept = false;
        camera.changes.Clear();
        camera.RaisePreparing();
        if (isInScene)
            (keptCamera, isSceneWhole) = (camera.keepsPicture ? camera : null, isSceneWhole | !camera.drawsOnKept);
        engine.gpu.SetTarget(camera.target ?? sceneTarget);
        if (camera is { drawsOnKept: false, clearColor: { } color })
            engine.gpu.Clear(color);
        else if (!camera.drawsOnKept)
            engine.gpu.ClearDepth();
        camera.RaiseBeforeDrawing();
        DrawLayers(camera, camera.layerMask, DrawState.transparent);
        camera.RaiseAfterDrawing();
    }

    // The scene goes into a picture of its own first, and from there into the window.
    bool isApart => engine.gpu.isSoftware || keepsScene || restScale != null || sceneSize != engine.gpu.screenSize;

    // Insertion sort: hardly ever anything to do, stable, and without garbage.
    void SortCameras()
    {
        for (int i = 1; i < cameraList.Count; i++)
        {
            var camera = cameraList[i];
            int at = i;
            for (; at > 0 && cameraList[at - 1].depth > camera.depth; at--)
                cameraList[at] = cameraList[at - 1];
            cameraList[at] = camera;
        }
    }

    static int Scale(int pixels, float by) => Math.Max(1, (int)MathF.Round(pixels * math.clamp(by, 0.25f, 2f)));
}
