namespace Hollin;

/// <summary>
/// Draws text in the world that is sharp at any zoom. It is only painted again when it changes, or when its size in the picture has changed a lot.
/// </summary>
public sealed class TextRenderer : Renderer
{
    // The text is painted again when it is drawn larger or smaller than painted by more than this factor.
    const float maxStretch = 1.19f;

    // Height of the picture to which sizes on the screen refer.
    const float designHeight = 1080f;

    TextBlock? block;
    LabelAtlas.Slot atlasSlot;
    int2 used;
    float paintedScale;
    bool isPainted;

    public string text
    {
        get;
        set => SetAndRepaint(ref field, value);
    } = "";

    /// <summary>Sizes are in world units, or in pixels with <see cref="isSizedForScreen"/>.</summary>
    public TextStyle style
    {
        get;
        set => SetAndRepaint(ref field, value);
    } = new();

    /// <summary>Maximum width and number of lines, and whether tags are supported.</summary>
    public TextFit fit
    {
        get;
        set => SetAndRepaint(ref field, value);
    } = new(IsRich: true);

    /// <summary>The text has the same size at any zoom, in pixels of a picture that is 1080 pixels high.</summary>
    public bool isSizedForScreen { get; set; }

    /// <summary>Faces the camera. False draws the text in the object's x-y plane.</summary>
    public bool facesCamera { get; set; } = true;

    /// <summary>The point of the text at the object's position, from (0, 0) at the lower left to (1, 1).</summary>
    public float2 pivot { get; set; } = new(0.5f, 0.5f);

    /// <summary>Width and height in the style's units.</summary>
    public float2 size => Block.Size;

    TextBlock Block => block ??= Break();

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        ReleaseSlot();
    }

    protected internal override void GetReach(out float3 center, out float radius)
    {
        center = prop.position;
        // Text with a fixed size on the screen has no size in the world, so it is visible whenever the object's position is.
        radius = isSizedForScreen ? 0f : (Block.Size.x + Block.Size.y) * math.max(math.abs(prop.worldScale.x), math.abs(prop.worldScale.y));
    }

    protected internal override void Draw(DrawContext context)
    {
        if (text.Length == 0 || color.a <= 0f)
            return;
        float pixelsPerWorldUnit = context.PixelsPerUnitAt(prop.position);
        float unit = isSizedForScreen ? context.camera.pixelSize.y / designHeight / pixelsPerWorldUnit : 1f;
        var scale = prop.worldScale;
        float wanted = pixelsPerWorldUnit * unit * scale.y;
        if (!isPainted || wanted > paintedScale * maxStretch || wanted * maxStretch < paintedScale)
            Paint(wanted);
        var transform = prop.localToWorld;
        var x = (facesCamera ? context.right * scale.x : transform.c0.xyz) * unit;
        var y = (facesCamera ? context.up * scale.y : transform.c1.xyz) * unit;
        AddQuad(context, transform.translation, x, y);
    }

    void AddQuad(DrawContext context, float3 position, float3 x, float3 y)
    {
        float margin = Margin,
            width = used.x / paintedScale,
            height = used.y / paintedScale;
        var textSize = Block.Size;
        var upperLeft = position - x * (textSize.x * pivot.x + margin) + y * (textSize.y * (1f - pivot.y) + margin);
        var (across, down) = (x * width, y * -height);
        float left = atlasSlot.x / (float)atlasSlot.page.width,
            top = atlasSlot.y / (float)atlasSlot.page.height;
        float right = (atlasSlot.x + used.x) / (float)atlasSlot.page.width,
            bottom = (atlasSlot.y + used.y) / (float)atlasSlot.page.height;
        uint tint = QuadBatch.Pack(color);
        var quads = context.quads;
        quads.Use(material, valuesOrNone);
        var corners = quads.AddQuad(atlasSlot.page);
        corners[0] = new QuadVertex(upperLeft, new float2(left, top), tint);
        corners[1] = new QuadVertex(upperLeft + across, new float2(right, top), tint);
        corners[2] = new QuadVertex(upperLeft + across + down, new float2(right, bottom), tint);
        corners[3] = new QuadVertex(upperLeft + down, new float2(left, bottom), tint);
    }

    float Margin => style.Outline;

    TextBlock Break() => new(Engine.current.painting, text, style, fit);

    void Paint(float scale)
    {
        var atlas = Engine.current.drawing.labels;
        (paintedScale, isPainted) = (scale, true);
        used = LabelAtlas.PixelsFor(Block.Size, scale, Margin);
        if (atlasSlot.page == null || atlasSlot.size.x < used.x || atlasSlot.size.y < used.y)
        {
            ReleaseSlot();
            atlasSlot = atlas.Take(used.x, used.y);
        }
        atlas.Paint(atlasSlot, Block, style, scale, Margin, used);
    }

    void ReleaseSlot()
    {
        if (atlasSlot.page != null)
            Engine.current.drawing.labels.Release(atlasSlot);
        (atlasSlot, isPainted) = (default, false);
    }

    void SetAndRepaint<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        (block, isPainted) = (null, false);
    }
}
