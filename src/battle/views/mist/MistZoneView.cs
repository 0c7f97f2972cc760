namespace Orrery.Views;

/// <summary>The puffs of a mist zone.</summary>
public sealed class MistZoneView : FogObjectViewBase
{
    /// <summary>Lies on each cell.</summary>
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
