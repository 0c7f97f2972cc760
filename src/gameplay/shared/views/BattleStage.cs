using Hollin.Look;

namespace Orrery.Gameplay.Common.Views;

/// <summary>
/// Where a battle is shown: its camera, and the picture that views put their figures into. Stands in the battle's scene, so
/// that views find it when they wake.
/// </summary>
public sealed class BattleStage : SceneSingleton<BattleStage>
{
    public Camera camera { get; private set; } = null!;
    public BattlePicture picture { get; private set; } = null!;

    protected override void OnCreated()
    {
        camera = new Sceneprop("Battle camera", prop).Add<Camera>();
        picture = new BattlePicture(camera);
        picture.LookAt(float2.zero, 50f);
    }

    protected override void OnDestroyed() => picture.Dispose();
}
