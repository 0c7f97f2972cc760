namespace Hollin.Screens;

public enum ImageFit
{
    /// <summary>Shows the whole picture, as large as possible.</summary>
    Contain,

    /// <summary>Fills the whole area and cuts off the rest.</summary>
    Cover,

    Stretch,
}

/// <summary>A picture.</summary>
public class Image : Part
{
    AssetRef<Picture> source;
    int request;

    public Image(Picture? picture = null) => Picture = picture;

    public Picture? Picture
    {
        get;
        set
        {
            request++;
            if (field == value)
                return;
            field = value;
            InvalidateLayout();
            Repaint();
        }
    }

    public ImageFit Fit
    {
        get;
        set
        {
            field = value;
            Repaint();
        }
    }

    /// <summary>Multiplies the picture's colours.</summary>
    public Color Tint
    {
        get;
        set => Repaint(ref field, value);
    } = Color.white;

    public float Radius
    {
        get;
        set
        {
            field = value;
            Repaint();
        }
    }

    /// <summary>Shows an asset, which the image owns until it shows another one. An empty reference shows nothing.</summary>
    public void Show(AssetRef<Picture> reference)
    {
        Picture = reference.isEmpty ? null : Own(reference, reference.Load(this));
    }

    /// <summary>Like <see cref="Show"/>, but loads the asset in the background.</summary>
    public void Load(AssetRef<Picture> reference) => Load(LoadOwned(reference));

    /// <summary>Shows the picture when it is loaded, unless another one has been set by then.</summary>
    public async void Load(Task<Picture?> picture)
    {
        int mine = ++request;
        try
        {
            var loaded = await picture;
            if (mine == request && State < PartState.DeInitializing)
                Picture = loaded;
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    protected override float2 MeasureContent(float2 room) => Picture?.Size ?? float2.zero;

    protected override void OnPaint(IPainter painter)
    {
        base.OnPaint(painter);
        if (Picture == null)
            return;
        painter.Save();
        if (Radius > 0 || Fit == ImageFit.Cover)
            painter.Clip(Area, Radius);
        painter.Draw(Picture, Place(Picture.Size), null, Tint == Color.white ? null : Tint);
        painter.Restore();
    }

    async Task<Picture?> LoadOwned(AssetRef<Picture> reference)
    {
        if (reference.isEmpty)
            return null;
        int mine = request + 1;
        var picture = await reference.LoadAsync(this);
        if (mine == request)
            return Own(reference, picture);
        // Another picture has been set since.
        if (source != reference)
            reference.Unload(this);
        return null;
    }

    Picture Own(AssetRef<Picture> reference, Picture picture)
    {
        if (source != reference)
            source.Unload(this);
        source = reference;
        return picture;
    }

    Rect Place(float2 picture)
    {
        if (Fit == ImageFit.Stretch)
            return Area;
        float2 scales = Size / picture;
        float scale = Fit == ImageFit.Contain ? math.min(scales.x, scales.y) : math.max(scales.x, scales.y);
        var size = picture * scale;
        var corner = (Size - size) * 0.5f;
        return new Rect(corner.x, corner.y, size.x, size.y);
    }
}
