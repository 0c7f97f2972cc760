using Hollin.Look;

namespace Orrery.Views;

/// <summary>
/// Where a battle is shown: its camera, and the picture that views put their figures into. Stands in the battle's scene, so
/// that views find it when they wake.
/// </summary>
public sealed class BattleStage : SceneSingleton<BattleStage>
{
    BattlePicture? made;

    public Camera camera { get; private set; } = null!;

    /// <summary>What moves the camera; null before the battle has loaded.</summary>
    public CameraView? cameraView { get; set; }

    /// <summary>Made on first use: whoever loads the battle hears what is wrong with the look's files.</summary>
    public BattlePicture picture => made ??= MakePicture();

    public void Shake(CameraShakeEffect effect) => cameraView?.AddEffect(effect);

    /// <summary>What views let hear. The battle behind the main screen is silent.</summary>
    public void Sound(in SoundRef sound, float3 place)
    {
        if (Battle.current?.parameters.type != BattleType.MainHub)
            sound.Play(place);
    }

    protected override void OnCreated() => camera = new Sceneprop("Battle camera", prop).Add<Camera>();

    protected override void OnDestroyed() => made?.Dispose();

    BattlePicture MakePicture()
    {
        var picture = new BattlePicture(camera);
        picture.LookAt(float2.zero, 50f);
        return picture;
    }
}
