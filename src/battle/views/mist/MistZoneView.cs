namespace Orrery.Views;

/// <summary>The puffs of a mist zone.</summary>
public sealed class MistZoneView : FogObjectViewBase
{
    /// <summary>The effect on each cell of the zone.</summary>
    public Tessform vfxTessform = MapViewTemplates.mist;

    protected override void OnInitialize()
    {
        var map = MapView.Of(world);
        MistZone.ApplyData(map.grid, entity.Read<MistZoneMapData>().data, vfxTessform, prop);
        base.OnInitialize();
    }

    protected override void OnDeInitialize()
    {
        foreach (var puff in prop.children)
            puff.Destroy();
    }
}
