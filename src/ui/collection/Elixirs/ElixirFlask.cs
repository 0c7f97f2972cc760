using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>An elixir in its flask, with its sign on the glass and its light around it.</summary>
sealed class ElixirFlask : Part
{
    // The shape helps those who can't tell the colours apart.
    static readonly string[] shapes = ["round", "tall", "shell"];

    readonly Image flask;
    readonly Icon icon;
    Color? light;

    public ElixirFlask(float width)
    {
        (Width, Height) = (width, width * 1.05f);
        Children =
        [
            flask = new Image { Width = Length.Fill, Height = Length.Fill },
            icon = new Icon("", width * 0.24f, Theme.Bone)
            {
                Anchor = new float2(0.5f, 0.72f),
                Pivot = Place.Center,
                Outline = width * 0.02f,
            },
        ];
    }

    public static string ModelOf(int elixirId) => $"things/flask-{shapes[elixirId % shapes.Length]}";

    public void Show(int elixirId, bool isGray = false)
    {
        bool isKnown = ElixirsConfig.instance.TryGetElixirConfig(elixirId, out var config);
        IsShown = isKnown;
        if (!isKnown)
            return;
        icon.Name = config.icon ?? "";
        flask.Load(CardPictures.Load(ModelOf(elixirId), config.color, isLarge: Width.Value > 260));
        (Gray, Opacity, light) = (isGray ? 1 : 0, isGray ? 0.45f : 1, isGray ? null : config.color);
        Repaint();
    }

    protected override float Outset => Size.x * 0.3f;

    protected override void OnPaint(IPainter painter)
    {
        if (light is { } color)
            painter.Fill(
                Area.Inflate(Size.x * 0.28f),
                Brush.Radial(new float2(Size.x / 2, Size.y * 0.6f), Size.x * 0.75f, color.WithAlpha(0.5f), color.WithAlpha(0))
            );
    }
}
