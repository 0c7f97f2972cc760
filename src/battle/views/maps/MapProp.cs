using Hollin.Look;

namespace Orrery.Views;

/// <summary>An object on the map that glows or moves. All others are painted into the ground.</summary>
public sealed class MapProp : Scenescript
{
    /// <summary>A model under <c>content/models/</c>.</summary>
    public string model = "";

    Figure? figure;

    protected override void OnEnabled()
    {
        figure = BattleStage.instance.picture.Add(model);
        figure.position = prop.position;
        figure.yaw = figure.seed * MathF.Tau;
    }

    protected override void OnUpdate(float delta)
    {
        var at = prop.position;
        figure!.fog = 0.9f * (1f - (BattleStage.instance.picture.fog?.SightAt(new float2(at.x, at.z)) ?? 1f));
    }

    protected override void OnDisabled()
    {
        figure?.Remove();
        figure = null;
    }
}
