using Hollin.Look;
using Hollin.Modelling;

namespace Orrery.Views;

/// <summary>
/// Lets fighters who stand in a heap be seen side by side: the thicker the fight, the further apart and the smaller they are drawn,
/// and a strip of ground stays free between those who face each other. Only the picture knows: where they truly are, how far they
/// reach and whom they hit stays as it is.
/// </summary>
public sealed class ElbowRoomModule : IModuleBase, IContext, IUpdatePost
{
    /// <param name="place">x, and z as y, as the camera sees it: who flies is seen further up.</param>
    /// <param name="radius">Of the room that he takes.</param>
    readonly record struct Body(UnitView view, float2 place, float radius, int side, bool isFlying);

    // Hats are wider than the room that the rules give to who wears them. In a crowd arms and wings count too.
    const float roomPerRadius = 1.3f,
        roomPerWidth = 0.95f;

    // Ground between two sides, in world units.
    const float seam = 2f;

    // World units, for a few and in a crowd. More would part a fighter from what he does.
    const float farthestOfFew = 2f,
        farthest = 7f;

    // Shares of the way in a second.
    const float pushing = 5f,
        comingBack = 1.2f;

    // How much wider a crowd is drawn than it stands.
    const float widening = 0.8f;

    // In a crowd the great ones shrink more: they are known by their shape.
    const float sizeOfSmall = 0.86f,
        sizeOfGreat = 0.68f,
        smallRadius = 1.8f,
        greatRadius = 3f;

    // Shares of the way in a second: to what a thicker crowd asks for, and away from a cliff.
    const float changing = 3f,
        leaving = 3f;

    // World units a second.
    const float fastest = 3f;

    // The camera looks down at a slant: who stands behind needs more room, and a unit of height is seen as this much of the ground.
    const float depth = 0.85f,
        groundPerHeight = 0.58f;

    const float widest = 3.5f + seam;

    readonly NeighbourGrid grid = new();
    readonly List<Body> bodies = [];
    Filter fighters;

    public World world { get; set; } = null!;

    public void OnConstruct()
    {
        fighters = Filter.Create("ElbowRoomModule-Fighters").With<IsUnit>().With<UnitCanMove>().Push();
        world.GetFeature<PointerInputFeature>()!.SetGetWorldPointerCallback(FindPointer);
    }

    public void OnDeconstruct() => world.GetFeature<PointerInputFeature>()?.SetGetWorldPointerCallback(null);

    /// <summary>How large somebody is drawn in a crowd.</summary>
    /// <param name="crowd">0 where a few stand, 1 in the thick of a great fight.</param>
    internal static float SizeOf(ModelAsset model, float crowd) =>
        math.lerp(1f, math.lerp(sizeOfSmall, sizeOfGreat, math.saturate(math.unlerp(smallRadius, greatRadius, model.radius))), crowd);

    /// <summary>Whoever points at a fighter means where he truly is.</summary>
    bool FindPointer(int pointerId, Camera camera, out float3 place)
    {
        if (!world.GetFeature<PointerInputFeature>()!.GetGroundPointer(pointerId, camera, out place))
            return false;
        foreach (var building in world.GetFeature<UnitsFeature>()!.allBuildings)
            if (math.distance(building.GetPosition(), place) < building.Read<UnitRadius>().value)
                return true;
        // Nobody far from all of them is meant.
        var moved = float3.zero;
        float sum = 0.05f;
        foreach (var body in bodies)
        {
            if (!body.view.entity.IsAlive())
                continue;
            float near = MathF.Exp(-0.5f * math.distancesq(body.place, new float2(place.x, place.z)));
            (moved, sum) = (moved + body.view.aside * near, sum + near);
        }
        place -= moved / sum;
        return true;
    }

    public void UpdatePost(in float deltaTime)
    {
        var picture = BattleStage.instance.picture;
        Gather();
        for (int i = 0; i < bodies.Count; i++)
            Move(bodies[i].view, i, picture, deltaTime);
        picture.crowd.Clear();
        foreach (var body in bodies)
            picture.crowd.Add(body.view.entity.GetPosition(), body.view.aside);
    }

    void Gather()
    {
        bodies.Clear();
        grid.Clear();
        foreach (var unit in fighters)
        {
            if (((IViewModule)world.entityViews!).GetViewByEntity(in unit) is not UnitView { isShown: true, figure: { } figure } view || view.entity != unit)
                continue;
            var place = unit.GetPosition();
            float width = figure.model.radius * BattleStage.instance.sizeOfFighters * SizeOf(figure.model, view.crowd) * roomPerWidth;
            place += view.aside;
            grid.Add(new float2(place.x, place.z + figure.model.altitude * groundPerHeight), bodies.Count);
            bodies.Add(
                new Body(
                    view,
                    new float2(place.x, place.z + figure.model.altitude * groundPerHeight),
                    math.lerp(unit.Read<UnitRadius>().value * roomPerRadius, width, view.crowd),
                    figure.side,
                    figure.model.altitude > 0f
                )
            );
        }
        if (bodies.Count > 0)
            grid.Sort();
    }

    void Move(UnitView view, int index, BattlePicture picture, float deltaTime)
    {
        var place = view.entity.GetPosition();
        float farness = BattleStage.instance.farness;
        view.crowd += (picture.crowd.At(place) - view.crowd) * math.min(1f, changing * deltaTime);
        // Pushing alone would need longer than a fight takes until those in the middle have room.
        var rest = picture.crowd.OutwardAt(place) * (widening * farness);
        var push = PushOf(index) * math.min(1f, pushing * deltaTime);
        var aside = view.aside + (rest - view.aside) * math.min(1f, comingBack * deltaTime) + new float3(push.x, 0f, push.y);
        float length = math.sqrt(aside.lengthSquared),
            most = math.lerp(farthestOfFew, farthest * farness, view.crowd);
        if (length > most)
            aside *= most / length;
        // Nobody is seen to slide.
        var step = aside - view.aside;
        float way = math.sqrt(step.lengthSquared);
        if (way > fastest * deltaTime)
            aside = view.aside + step * (fastest * deltaTime / way);
        view.aside = bodies[index].isFlying || picture.ground is not { } ground ? aside : StayOpen(ground, place, view.aside, aside, deltaTime);
    }

    /// <summary>Nobody is pushed into a cliff: there he goes along it.</summary>
    static float3 StayOpen(GroundMap ground, float3 place, float3 before, float3 aside, float deltaTime)
    {
        if (IsOpen(ground, place + aside))
            return aside;
        float kept = 1f - math.min(1f, leaving * deltaTime);
        var (alongX, alongZ) = (new float3(aside.x, 0f, before.z * kept), new float3(before.x * kept, 0f, aside.z));
        return IsOpen(ground, place + alongX) ? alongX
            : IsOpen(ground, place + alongZ) ? alongZ
            : before * kept;
    }

    float2 PushOf(int index)
    {
        var (view, place, radius, side, isFlying) = bodies[index];
        var push = float2.zero;
        foreach (var row in grid.Near(place, radius + widest))
        foreach (ref readonly var near in row)
        {
            var other = bodies[near.number];
            // Few enough are seen although somebody flies over them.
            float weight = other.isFlying == isFlying ? 1f : view.crowd;
            if (near.number == index || weight <= 0f)
                continue;
            var away = (place - near.position) * new float2(1f, depth);
            float room = radius + other.radius + (other.side != side ? seam * view.crowd : 0f),
                distance = math.sqrt(away.lengthSquared);
            if (distance >= room)
                continue;
            // Who stands on the very same place has to begin somewhere.
            var way = distance > 0.01f ? away / distance : new float2(math.cos(index), math.sin(index));
            push += way * ((room - distance) * 0.5f * weight);
        }
        return push;
    }

    static bool IsOpen(GroundMap ground, float3 place)
    {
        var area = ground.area;
        return ground[(int)MathF.Floor((place.x - area.x) / ground.cellSize), (int)MathF.Floor((place.z - area.y) / ground.cellSize)]
            is not (GroundKind.Basalt or GroundKind.Coral);
    }
}
