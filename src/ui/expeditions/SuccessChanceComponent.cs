using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The chance of success, as water that rises in a glass.</summary>
public sealed class SuccessChanceComponent : Part
{
    readonly record struct ChanceConfig(float minChance, Color color);

    static readonly ChanceConfig[] configs = [new(0, Theme.Warning), new(0.35f, Theme.Amber), new(0.6f, Theme.Tide), new(0.85f, Theme.Mint)];

    readonly Label text;
    readonly Gauge image = new();

    public SuccessChanceComponent()
    {
        Arrangement = Arrangement.Row;
        Width = Length.Fill;
        Height = Length.Fill;
        Gap = 30;
        Children =
        [
            image,
            new Column
            {
                Width = Length.Fill,
                Gap = 8,
                Children =
                [
                    text = new Label("0%", Theme.Display with { Size = 92 }),
                    new Label(Texts.ExpeditionsChance, Theme.Body),
                    new Label(Texts.ExpeditionsChanceHelp, Theme.Note) { Width = Length.Fill },
                    new Space(14),
                    rewardsButton = new Button(Texts.ExpeditionsRewards, "TreasureChest"),
                ],
            },
        ];
    }

    public Button rewardsButton { get; }

    /// <param name="value">From 0 to 1.</param>
    public void SetChance(float value)
    {
        var color = configs.Last(config => config.minChance <= value).color;
        text.Text = $"{(int)(value * 100 + 0.001f)}%";
        text.Color = color;
        image.Set(value, color);
    }

    sealed class Gauge : Part
    {
        float goal,
            shown;
        Color color = Theme.Warning;

        public Gauge() => (Width, Height, IsLayer) = (150, Length.Fill, true);

        public void Set(float value, Color newColor)
        {
            if (value == goal && color == newColor)
                return;
            (goal, color) = (value, newColor);
            Animate(
                new Tween
                {
                    from = shown,
                    to = goal,
                    seconds = 0.4f,
                    ease = Ease.OutCubic,
                    tag = this,
                    update = level =>
                    {
                        shown = level;
                        Repaint();
                    },
                }
            );
        }

        protected override float Outset => 8;

        protected override void OnPaint(IPainter painter)
        {
            painter.Fill(Area, Theme.Ink, 40);
            var glass = Area.Inflate(-5);
            painter.Fill(glass, Color.Hex("0A1E29"), 35);
            painter.Save();
            painter.Clip(glass, 35);
            float y = glass.yMax - glass.height * shown;
            if (shown > 0)
            {
                painter.Fill(
                    Surface(glass, y).LineTo(glass.xMax, glass.yMax).LineTo(glass.x, glass.yMax).Close(),
                    Brush.Down(new Rect(0, y, 1, math.max(1, glass.yMax - y)), color, Theme.Darker(color, 0.55f))
                );
                painter.Outline(Surface(glass, y), Theme.Bone, 6);
            }
            painter.Restore();
            for (int i = 1; i < 10; i++)
                painter.Fill(new Rect(glass.xMax - (i == 5 ? 34 : 20), glass.y + glass.height * i / 10, i == 5 ? 34 : 20, 3), Theme.Bone.WithAlpha(0.45f));
        }

        static VectorPath Surface(Rect glass, float y) =>
            new VectorPath().MoveTo(glass.x, y + 6).CurveTo(glass.x + 40, y - 12, glass.x + 90, y + 20, glass.xMax, y);
    }
}
