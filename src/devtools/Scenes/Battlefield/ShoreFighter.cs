using Hollin;
using Hollin.Look;

namespace Orrery.Console;

/// <summary>One fighter of the sample battle: strikes at a foe for ever, or marches.</summary>
sealed class ShoreFighter(BattlePicture picture, Figure figure)
{
    const float secondsPerAttack = 1.4f;

    readonly float start = figure.seed * secondsPerAttack;
    readonly float3 home = figure.position;
    readonly string kind = figure.model.name;
    float age;
    int blows;

    public Figure figure { get; } = figure;
    public Figure? foe { get; set; }
    public ShoreFighter? friend { get; set; }

    public void Update(float delta)
    {
        age += delta;
        figure.flash = MathF.Max(0f, figure.flash - delta * 3f);
        if (figure.walk > 0f)
        {
            // Up the lane and back to its start.
            figure.position.x = home.x + age * 1.5f % 12f;
            return;
        }
        if (friend != null)
            picture.sprites.HealingBeam(figure.position + new float3(1.4f, 3.8f, 0.5f), friend.figure.position + new float3(0, 1.8f, 0), friend.figure.model.radius, Color.Hex("8DF5CF"));
        if (foe == null)
            return;
        var way = foe.position - figure.position;
        figure.Face(new float2(way.x, way.z));
        float phase = (age + start) / secondsPerAttack;
        figure.attack = phase % 1f;
        Fight(foe, way, figure.attack);
        if ((int)(phase - 0.5f) > blows)
        {
            blows = (int)(phase - 0.5f);
            Strike(foe, way);
        }
    }

    /// <summary>What is to be seen between two blows.</summary>
    void Fight(Figure foe, float3 way, float attack)
    {
        float flight = attack >= 0.5f ? attack - 0.5f : attack + 0.5f;
        var muzzle = figure.position + new float3(0, figure.model.altitude + 2.5f, 0) + math.normalize(way) * 5f;
        var target = foe.position + new float3(0, foe.model.altitude + 1.5f, 0);
        if (kind is "needler" or "skate")
            picture.sprites.Bullet(math.lerp(muzzle, target, flight), math.lerp(muzzle, target, MathF.Max(0f, flight - 0.4f)), figure.side, kind == "skate" ? 0.6f : 1f);
    }

    void Strike(Figure foe, float3 way)
    {
        float turn = MathF.Atan2(way.z, way.x);
        var middle = figure.position + math.normalize(way) * (figure.model.radius + 1f) + new float3(0, 2.2f, 0);
        if (kind is "fiddler" or "bulwark")
            picture.Play("slash", middle, figure.side, 1f, turn - 0.9f);
        if (kind == "needler")
            picture.Play("muzzle", figure.position + new float3(0, 2.5f, 0) + math.normalize(way) * 5f, figure.side);
        if (kind == "angler")
            picture.Play("poison", foe.position, figure.side);
        picture.Play("hit", foe.position + new float3(0, foe.model.altitude + 2f, 0), figure.side);
        foe.flash = 0.45f;
    }
}
