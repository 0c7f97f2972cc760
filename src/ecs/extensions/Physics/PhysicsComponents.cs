using Hollin;

namespace Loam.ECS;

public enum ColliderShape : byte
{
    /// <summary>Touches nothing.</summary>
    None = 0,

    /// <summary><c>size</c> is its length along each axis.</summary>
    Box = 1,

    /// <summary><c>size.x</c> is its radius.</summary>
    Sphere = 2,

    /// <summary>Upright. <c>size.x</c> is its radius, <c>size.y</c> the length between its round ends.</summary>
    Capsule = 3,
}

/// <summary>The shape of a body.</summary>
public struct PhysicsCollider : IStructComponent
{
    public ColliderShape shape;
    public float3 size;

    /// <summary>From 0, ice, to 1, rubber.</summary>
    public float friction;

    /// <summary>Nothing bounces off it; touching it only raises <see cref="PhysicsEventOnTrigger"/>.</summary>
    public bool isTrigger;
}

/// <summary>The body never moves.</summary>
public struct IsPhysicsStatic : IStructComponent;

/// <summary>Makes the entity a body that moves.</summary>
public struct PhysicsMass : IStructComponent
{
    /// <summary>One by its mass.</summary>
    public float InverseMass;

    /// <summary>One by its inertia about each of its own axes.</summary>
    public float3 InverseInertia;

    /// <summary>Of a ball or box of even weight. The inertia is that of a ball as large as the box.</summary>
    public static PhysicsMass CreateDynamic(in PhysicsCollider collider, float mass)
    {
        float radius = collider.shape == ColliderShape.Box ? collider.size.length * 0.5f : collider.size.x + collider.size.y * 0.5f;
        float inertia = 0.4f * mass * radius * radius;
        return new PhysicsMass { InverseMass = 1f / mass, InverseInertia = new float3(1f / inertia) };
    }
}

public struct PhysicsVelocity : IStructComponent
{
    /// <summary>Units a second.</summary>
    public float3 Linear;

    /// <summary>Radians a second about each axis of the world.</summary>
    public float3 Angular;
}

/// <summary>The part of its speed that a body loses in a second.</summary>
public struct PhysicsDamping : IStructComponent
{
    public float Linear;
    public float Angular;
}

/// <summary>How strongly the body is pulled down; without it, by 1.</summary>
public struct PhysicsGravityFactor : IStructComponent
{
    public float value;
}

/// <summary>Nothing changes the body's velocity but the game.</summary>
public struct PhysicsMassOverride : IStructComponent
{
    public bool IsKinematic;
}

/// <summary>How firmly the body is held on each axis of the world: 0 leaves it free, 1 locks it.</summary>
public struct PhysicsConstrains : IStructComponent
{
    public float3 position;
    public float3 rotation;
}

/// <summary>On an entity of one tick: two bodies touch.</summary>
public struct PhysicsEventOnCollision : IComponentOneShot
{
    public Entity entityA;
    public Entity entityB;
}

/// <summary>On an entity of one tick: two bodies overlap, and at least one is a trigger.</summary>
public struct PhysicsEventOnTrigger : IComponentOneShot
{
    public Entity entityA;
    public Entity entityB;
}
