using System.Globalization;
using Hollin.Look;
using Loam.ECS;

namespace Orrery.Views;

/// <summary>Shows over a mine what is left in it.</summary>
public sealed class MiningValue
{
    // Clear of the plus that says that something can be built there.
    const float leastHeight = 8.5f;

    static readonly Color mint = Color.Hex("8DF5CF");

    /// <summary>The number. None is shown when this is left out.</summary>
    public TextRenderer? text;

    int prevValue = -1;

    public void Hide()
    {
        if (text != null)
            text.enabled = false;
    }

    public void Apply(in Entity entity, Figure figure)
    {
        if (text == null)
            return;
        int value = entity.Read<PointResourceValue>().value;
        if (value != prevValue)
        {
            prevValue = value;
            text.text = value.ToString(CultureInfo.InvariantCulture);
        }
        text.enabled = value > 0;
        if (value <= 0)
            return;
        var at = figure.head + new float3(0f, 1.2f, 0f);
        at.y = math.max(at.y, figure.position.y + leastHeight);
        text.prop.position = at - new float3(0.2f, 0f, 0f);
        BattleStage.instance.picture.sprites.Air(SpriteShape.Drop, at - new float3(1.6f, 0f, 0f), new float2(2.6f), mint, 1f, 1f);
    }
}
