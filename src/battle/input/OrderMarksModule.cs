using Hollin.Look;
using Loam.ECS;
using Orrery.Gameplay.Common.Views;

namespace Orrery.Gameplay.Features.Input;

/// <summary>Answers a move command at once, before it is sent: a ring that closes on the place, and a sound.</summary>
public sealed class OrderMarksModule : IModuleBase, IContext, IUpdatePost
{
    const float seconds = 0.8f, widest = 11f, narrowest = 4.2f;

    static readonly Color color = Color.Hex("FFC25E");

    readonly List<(float3 place, float age)> marks = [];

    public World world { get; set; } = null!;
    public void OnConstruct() { }
    public void OnDeconstruct() { }

    public void Show(in float3 place)
    {
        marks.Add((place, 0f));
        world.GetFeature<InputFeature>()!.orderSound.Play();
    }

    public void UpdatePost(in float deltaTime)
    {
        var sprites = BattleStage.instance.picture.sprites;
        for (int i = marks.Count - 1; i >= 0; i--)
        {
            var (place, age) = marks[i];
            float left = 1f - age / seconds;
            if (left <= 0f)
            {
                marks.RemoveAt(i);
                continue;
            }
            float closing = left * left;
            sprites.Flat(SpriteShape.Ring, place, new float2(narrowest + (widest - narrowest) * closing), color, math.min(1f, left * 2f));
            sprites.Flat(SpriteShape.Dot, place, new float2(narrowest * 0.3f), color, math.min(1f, left * 2f));
            marks[i] = (place, age + deltaTime);
        }
    }
}
