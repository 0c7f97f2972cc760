namespace Orrery.Views;

/// <summary>
/// Lets fighters who stand in a heap be seen side by side. Only the picture knows: where they truly are, how far they reach and whom
/// they hit stays as it is.
/// </summary>
public sealed class ElbowRoomModule : IModuleBase, IContext, IUpdatePost
{
    readonly record struct Body(UnitView view, float2 place, float radius, bool isFlying);

    // Hats are wider than the room that the rules give to who wears them.
    const float roomPerRadius = 1.3f;

    // World units; more would part a fighter from what he does.
    const float farthest = 2f;

    // Shares of the way in a second.
    const float pushing = 5f,
        comingBack = 1.2f;

    // How much smaller somebody is drawn whom others cover, and how fast.
    const float leastSize = 0.78f,
        shrinking = 2.5f;

    const float widest = 2.6f * roomPerRadius;

    readonly NeighbourGrid grid = new();
    readonly List<Body> bodies = [];
    Filter fighters;

    public World world { get; set; } = null!;

    public void OnConstruct() => fighters = Filter.Create("ElbowRoomModule-Fighters").With<IsUnit>().With<UnitCanMove>().Push();

    public void OnDeconstruct() { }

    public void UpdatePost(in float deltaTime)
    {
        bodies.Clear();
        grid.Clear();
        foreach (var unit in fighters)
        {
            if (((IViewModule)world.entityViews!).GetViewByEntity(in unit) is not UnitView { isShown: true, figure: { } figure } view || view.entity != unit)
                continue;
            var place = unit.GetPosition() + view.aside;
            grid.Add(new float2(place.x, place.z), bodies.Count);
            bodies.Add(new Body(view, new float2(place.x, place.z), unit.Read<UnitRadius>().value * roomPerRadius, figure.model.altitude > 0f));
        }
        if (bodies.Count == 0)
            return;
        grid.Sort();
        for (int i = 0; i < bodies.Count; i++)
        {
            var aside = bodies[i].view.aside;
            var push = PushOf(i, out float covered);
            bodies[i].view.roomSize +=
                (math.lerp(1f, leastSize, math.saturate(covered * 0.6f)) - bodies[i].view.roomSize) * math.min(1f, shrinking * deltaTime);
            aside += new float3(push.x, 0f, push.y) * math.min(1f, pushing * deltaTime) - aside * math.min(1f, comingBack * deltaTime);
            float length = math.sqrt(aside.lengthSquared);
            bodies[i].view.aside = length > farthest ? aside * (farthest / length) : aside;
        }
    }

    /// <param name="covered">1 when others take all of his room.</param>
    float2 PushOf(int index, out float covered)
    {
        covered = 0f;
        var (_, place, radius, isFlying) = bodies[index];
        var push = float2.zero;
        foreach (var row in grid.Near(place, radius + widest))
        foreach (ref readonly var near in row)
        {
            if (near.number == index || bodies[near.number].isFlying != isFlying)
                continue;
            var away = place - near.position;
            float room = radius + bodies[near.number].radius,
                distance = math.sqrt(away.lengthSquared);
            if (distance >= room)
                continue;
            covered += (room - distance) / room;
            // Who stands on the very same place has to begin somewhere.
            var way = distance > 0.01f ? away / distance : new float2(math.cos(index), math.sin(index));
            push += way * ((room - distance) * 0.5f);
        }
        return push;
    }
}
