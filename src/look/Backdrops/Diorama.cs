using Hollin.Modelling;

namespace Hollin.Look;

/// <summary>Sets up a <see cref="DioramaAsset"/> in a picture.</summary>
public sealed class Diorama
{
    readonly BattlePicture picture;
    readonly List<(float2 centre, float radius)> eyes = [];

    public Diorama(BattlePicture picture, DioramaAsset asset)
        : this(picture, asset, new GroundPlan(Engine.current.assets.LoadLook(), asset.CreateGround())) { }

    /// <param name="plan">A prepared plan of the asset's ground.</param>
    public Diorama(BattlePicture picture, DioramaAsset asset, GroundPlan plan)
    {
        this.picture = picture;
        buildings = asset.buildings.SelectMany(crowd => Add(crowd, position => asset.ModelOf(crowd, position))).ToArray();
        fighters = asset.fighters.SelectMany(crowd => Add(crowd, _ => crowd.model!)).ToArray();
        picture.ShowGround(plan);
        foreach (var zone in asset.zones)
            zones.Add(Add(zone));
        foreach (var mist in asset.mists)
            picture.AddMist(new float2(mist.x, mist.y), mist.z);
        LiftFog(plan.map.area);
    }

    public IReadOnlyList<Figure> buildings { get; }
    public IReadOnlyList<Figure> fighters { get; }
    public List<ZoneRope> zones { get; } = [];

    Figure[] Add(DioramaAsset.Crowd crowd, Func<float2, ModelAsset> modelAt) =>
        Array.ConvertAll(
            crowd.places,
            position =>
            {
                var figure = picture.Add(modelAt(position));
                (figure.position, figure.yaw, figure.side) = (new float3(position.x, 0, position.y), crowd.yaw * math.degToRad, crowd.side);
                (figure.fog, figure.isSelected, figure.walk) = (crowd.fog, crowd.isSelected, crowd.isWalking ? 1f : 0f);
                figure.attack = crowd.isFighting ? 0.2f + figure.seed * 0.5f : 0f;
                if (crowd.sight > 0f)
                    eyes.Add((position, crowd.sight));
                return figure;
            }
        );

    ZoneRope Add(DioramaAsset.Zone zone)
    {
        var outline = new float2[48];
        for (int i = 0; i < outline.Length; i++)
        {
            // The outline is between a rectangle and an ellipse.
            const float power = 3.2f;
            float angle = i * MathF.Tau / outline.Length,
                c = MathF.Cos(angle),
                s = MathF.Sin(angle);
            float reach = MathF.Pow(MathF.Pow(MathF.Abs(c), power) + MathF.Pow(MathF.Abs(s), power), -1f / power);
            outline[i] = zone.at + new float2(c, s) * zone.half * reach;
        }
        var rope = picture.AddZone(outline);
        (rope.owner, rope.taker, rope.progress) = (zone.owner, zone.taker, zone.progress);
        return rope;
    }

    void LiftFog(Rect area)
    {
        const float node = 1.25f;
        int width = (int)(area.width / node),
            height = (int)(area.height / node);
        var nodes = new byte[width * height];
        for (int i = 0; i < nodes.Length; i++)
        {
            var at = area.position + new float2(i % width + 0.5f, i / width + 0.5f) * node;
            nodes[i] = eyes.Exists(e => (e.centre - at).lengthSquared < e.radius * e.radius) ? (byte)255 : (byte)0;
        }
        picture.fog = new FogOfWar(width, height, area);
        picture.fog.Show(nodes, atOnce: true);
    }
}
