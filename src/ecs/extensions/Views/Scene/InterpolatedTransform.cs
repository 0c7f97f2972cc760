using Hollin;

namespace Loam.ECS;

/// <summary>
/// Moves a view's scene object smoothly to the position of its entity. Set the position in <c>ApplyState</c>. The first position is applied immediately,
/// and so is every change of the scale.
/// </summary>
public sealed class InterpolatedTransform(ScenescriptViewBase view, InterpolatedTransform.Settings settings)
{
    public struct Settings
    {
        public bool enabled;

        /// <summary>Units per second; 0 moves immediately.</summary>
        public float movementSpeed;

        /// <summary>Degrees per second; 0 rotates immediately.</summary>
        public float rotationSpeed;
    }

    const float sameRotationDot = 0.999999f;
    const float sameDistanceSquared = 1e-10f;

    public readonly Settings settings = settings;

    float3 targetPosition,
        startPosition;
    quaternion targetRotation,
        startRotation;
    float3 targetScale,
        startScale;
    bool isDirty;
    bool isInitialized;

    /// <summary>The object that is moved.</summary>
    public Sceneprop prop => view.prop;

    public bool isValid => view.prop.IsAlive();

    /// <summary>The target position of the object, not its current one.</summary>
    public float3 position
    {
        get => targetPosition;
        set
        {
            BeginChange();
            targetPosition = value;
        }
    }

    /// <inheritdoc cref="position"/>
    public quaternion rotation
    {
        get => targetRotation;
        set
        {
            BeginChange();
            targetRotation = value;
        }
    }

    /// <inheritdoc cref="position"/>
    public float3 localScale
    {
        get => targetScale;
        set
        {
            BeginChange();
            targetScale = value;
        }
    }

    public float3 localPosition => prop.localPosition;

    /// <summary>The next movement is applied immediately.</summary>
    public bool interpolateNextImmediately { get; set; }

    /// <summary>Starts from the current position of the object.</summary>
    internal void Reset()
    {
        targetPosition = prop.position;
        targetRotation = prop.rotation;
        targetScale = prop.localScale;
        isDirty = interpolateNextImmediately = true;
        isInitialized = false;
    }

    internal void Update(float deltaTime)
    {
        if (!isDirty)
            return;
        if (!settings.enabled || !isInitialized)
        {
            Place(targetPosition, targetRotation, targetScale);
            isInitialized = true;
            isDirty = interpolateNextImmediately = false;
            return;
        }
        if (view.world.settings.viewsSettings.interpolationState)
        {
            ApplyStateInterpolation();
            return;
        }
        float maxMove = view.GetInterpolationMovementSpeed() * deltaTime;
        float maxAngle = view.GetInterpolationRotationSpeed() * deltaTime;
        bool jumps = interpolateNextImmediately;
        interpolateNextImmediately = false;
        Place(
            jumps || maxMove <= 0f ? targetPosition : VecMath.MoveTowards(prop.position, targetPosition, maxMove),
            jumps || maxAngle <= 0f ? targetRotation : RotateTowards(prop.rotation, targetRotation, maxAngle),
            targetScale
        );
        isDirty = !HasArrived();
    }

    void BeginChange()
    {
        if (isDirty)
            return;
        isDirty = true;
        (startPosition, startRotation, startScale) = (prop.position, prop.rotation, prop.localScale);
    }

    // Interpolates between the positions before and after this frame's ticks, one tick behind the clock.
    void ApplyStateInterpolation()
    {
        var world = view.world;
        double from = world.interpolationState == null ? 0.0 : world.GetTimeFromTick(world.interpolationState.tick);
        double to = world.GetTime();
        double now = world.GetTimeSinceStart() - world.GetTickTime();
        float t = from >= to || interpolateNextImmediately ? 1f : (float)Math.Clamp((now - from) / (to - from), 0.0, 1.0);
        interpolateNextImmediately = false;
        Place(math.lerp(startPosition, targetPosition, t), math.slerp(startRotation, targetRotation, t), math.lerp(startScale, targetScale, t));
        isDirty = t < 1f;
    }

    bool HasArrived() => math.distancesq(prop.position, targetPosition) < sameDistanceSquared && Dot(prop.rotation, targetRotation) > sameRotationDot;

    void Place(in float3 position, in quaternion rotation, in float3 scale)
    {
        prop.localScale = scale;
        prop.SetPositionAndRotation(position, rotation);
    }

    static quaternion RotateTowards(in quaternion from, in quaternion to, float maxDegrees)
    {
        float dot = MathF.Min(Dot(from, to), 1f);
        if (dot > sameRotationDot)
            return to;
        float degrees = math.acos(dot) * 2f * math.radToDeg;
        return math.slerp(from, to, math.min(1f, maxDegrees / degrees));
    }

    static float Dot(in quaternion a, in quaternion b) => MathF.Abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w);
}
