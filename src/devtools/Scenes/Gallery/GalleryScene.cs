using Hollin;

namespace Orrery.Console;

/// <summary>Every renderer, particle effect, text style, icon and animation once, for the eye.</summary>
public static class GalleryScene
{
    public static void Fill(Scene scene)
    {
        TestCamera.LookDown(halfHeight: 11f);
        GalleryMeshes.Fill();
        GalleryLines.Fill();
        GalleryParticles.Fill();
        GalleryTexts.Fill();
    }
}
