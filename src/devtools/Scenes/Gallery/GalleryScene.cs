using Hollin;

namespace Orrery.Console;

/// <summary>Shows every renderer, particle effect, text style, icon and animation once.</summary>
public static class GalleryScene
{
    public static void Fill(Scene scene)
    {
        TestCamera.LookDown(halfHeight: 28f);
        GalleryMeshes.Fill(z: 27.5f);
        GalleryLines.Fill(z: 17f);
        GalleryParticles.Fill(z: 6.5f);
        new Sceneprop("Figures").Add<GalleryFigures>(static f => (f.figuresZ, f.effectsZ) = (-4f, -14.5f));
        GalleryTexts.Fill(z: -25f);
    }
}
