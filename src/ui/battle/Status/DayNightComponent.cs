using Hollin;
using Hollin.Screens;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.UI;

/// <summary>The time of day that rules use, and its progress. The light fades towards it.</summary>
sealed class DayNightComponent : Part
{
    const int steps = 24;

    DayNightMode mode;
    int step = -1;

    public DayNightComponent() => (Width, Height) = (46, 46);

    public void UpdateUI()
    {
        var world = Worlds.currentWorld;
        var hour = world.ReadSharedData<DayNight>().mode;
        int now = (int)(math.saturate(world.ReadSharedData<DayNightTimer>().timer) * steps);
        if (hour == mode && now == step)
            return;
        (mode, step) = (hour, now);
        Repaint();
    }

    protected override void OnPaint(IPainter painter)
    {
        base.OnPaint(painter);
        float r = Size.x / 2;
        var (icon, color) = mode switch
        {
            DayNightMode.Night => ("WeatherNight", Color.Hex("9FB9F0")),
            DayNightMode.Sunset => ("WeatherSunsetDown", Color.Hex("F0A06A")),
            DayNightMode.Sunrise => ("WeatherSunsetUp", Color.Hex("F7B98C")),
            _ => ("WhiteBalanceSunny", Theme.Amber),
        };
        painter.Outline(Area.Inflate(-3), Theme.Ink.WithAlpha(0.7f), 5, r);
        if (step > 0)
            painter.Outline(new VectorPath().MoveTo(r, 3).ArcTo(Area.Inflate(-3), -90, 360f * step / steps), color, 4);
        painter.Icon(icon, Area.Inflate(-10), color);
    }
}
