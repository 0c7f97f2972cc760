using Hollin.Look;

namespace Orrery.Views;

/// <summary>Flashes and shakes a figure when its unit is hurt, and makes it glow when it is healed.</summary>
public sealed class HpChange
{
    // Values for Figure.flash.
    const float hitColor = 0.3f,
        healColor = -0.45f;

    /// <summary>Seconds of a flash.</summary>
    public float duration = 0.12f;

    public float bounceDuration = 0.3f;

    /// <summary>Size of the figure in the moment of the hit.</summary>
    public float scaleMagnitude = 1.06f;

    /// <summary>How far a hit turns it, in degrees.</summary>
    public float yRotationOffset = 14f;

    float prevHp,
        prevArmor,
        targetColor,
        timer,
        bounceTimer,
        bounceTurn;

    /// <summary>The factor by which the figure's own size is multiplied.</summary>
    public float scale { get; private set; }

    /// <summary>The figure's additional rotation in radians.</summary>
    public float turn { get; private set; }

    public void Initialize(in Entity entity)
    {
        (prevHp, prevArmor) = (entity.Read<UnitHealthRuntime>().value, entity.Read<UnitArmorRuntime>().value);
        (timer, targetColor) = (1f, 0f);
        ResetBounce();
    }

    public void Apply(in Entity entity, Figure figure, float deltaTime, bool isTimeStill)
    {
        float hp = entity.Read<UnitHealthRuntime>().value,
            armor = entity.Read<UnitArmorRuntime>().value;
        if (isTimeStill && (hp != prevHp || armor != prevArmor))
            Initialize(in entity);
        // Buildings don't shake, unless something forces them to.
        bool bounces = !entity.Has<IsShadowCopy>() && (!entity.Has<IsBuilding>() || entity.Has<ForcedShaking>());
        if (hp < prevHp)
        {
            (prevHp, timer, targetColor) = (hp, 0f, hitColor);
            OnHit(bounces);
        }
        else if (hp > prevHp)
        {
            (prevHp, timer, targetColor) = (hp, 0f, healColor);
        }
        else if (armor < prevArmor)
        {
            // A hit on the armour repeats the last flash, if there was one.
            (prevArmor, timer) = (armor, 0f);
            OnHit(bounces);
        }
        if (hp <= 0f)
            ResetBounce();
        UpdateBounce(deltaTime);
        timer = math.min(1f, timer + deltaTime / duration);
        figure.flash = targetColor * (1f - timer);
    }

    void OnHit(bool bounces)
    {
        if (!bounces)
            return;
        bounceTimer = 0f;
        bounceTurn = Engine.current.random.Range(-yRotationOffset, yRotationOffset) * math.degToRad;
    }

    void UpdateBounce(float deltaTime)
    {
        if (bounceTimer >= bounceDuration)
            return;
        bounceTimer += deltaTime;
        float left = 1f - Easing.Evaluate(Ease.OutBounce, math.min(1f, bounceTimer / bounceDuration));
        scale = 1f + (scaleMagnitude - 1f) * left;
        turn = bounceTurn * left;
    }

    void ResetBounce()
    {
        bounceTimer = bounceDuration;
        (scale, turn) = (1f, 0f);
    }
}
