namespace Hollin.Look;

/// <summary>The colours of the ground. They are calm and mid-toned, so that fighters stand out.</summary>
public sealed class GroundPalette
{
    public required Color sand,
        lightSand,
        darkSand,
        roseSand;
    public required Color paving,
        joints;
    public required Color kelp,
        lightKelp,
        darkKelp;
    public required Color wetSand,
        poolBed,
        shallowPool,
        deepPool,
        foam;
    public required Color basalt;
    public required Color paleSpeck,
        darkSpeck,
        rosySpeck;

    internal void ApplyTo(Shader shader)
    {
        Set(shader, "sand", sand);
        Set(shader, "lightSand", lightSand);
        Set(shader, "darkSand", darkSand);
        Set(shader, "roseSand", roseSand);
        Set(shader, "pavingColor", paving);
        Set(shader, "joints", joints);
        Set(shader, "kelp", kelp);
        Set(shader, "lightKelp", lightKelp);
        Set(shader, "darkKelp", darkKelp);
        Set(shader, "wetSand", wetSand);
        Set(shader, "poolBed", poolBed);
        Set(shader, "shallowPool", shallowPool);
        Set(shader, "deepPool", deepPool);
        Set(shader, "foam", foam);
        Set(shader, "basalt", basalt);
        Set(shader, "paleSpeck", paleSpeck);
        Set(shader, "darkSpeck", darkSpeck);
        Set(shader, "rosySpeck", rosySpeck);
    }

    static void Set(Shader shader, string name, Color c) => shader.Set(name, new float3(c.r, c.g, c.b));
}
