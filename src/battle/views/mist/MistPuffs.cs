using Hollin.Look;

namespace Orrery.Views;

/// <summary>Mist that lies where the object stands.</summary>
public sealed class MistPuffs : Scenescript
{
    public float radius = 4.5f;

    Mist? mist;

    protected override void OnEnabled()
    {
        var at = prop.position;
        mist = BattleStage.instance.picture.AddMist(new float2(at.x, at.z), radius);
        mist.density = 0.45f;
    }

    protected override void OnDisabled()
    {
        mist?.Remove();
        mist = null;
    }
}
