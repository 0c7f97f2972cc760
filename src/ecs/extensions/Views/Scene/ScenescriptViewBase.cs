using Hollin;

namespace Loam.ECS;

/// <summary>What all views on scene objects are authored with. Set the values where the template is built.</summary>
public abstract class ScenescriptViewBase : Scenescript
{
    public ParticleSystemSimulation particleSystemSimulation = new();
    public DefaultParameters defaultParameters;
    public InterpolatedTransform.Settings interpolationParameters;
    public ParentParameters parentParameters;

    /// <summary>Write the entity's place here. There from the first <c>OnInitialize</c> on.</summary>
    public InterpolatedTransform transform { get; private set; } = null!;

    public World world { get; protected set; } = null!;

    /// <summary>Units a second, for this frame.</summary>
    public virtual float GetInterpolationMovementSpeed() => interpolationParameters.movementSpeed;

    /// <summary>Degrees a second, for this frame.</summary>
    public virtual float GetInterpolationRotationSpeed() => interpolationParameters.rotationSpeed;

    /// <summary>Whether <see cref="ApplyStateJob"/> wants to be called.</summary>
    public virtual bool applyStateJob => true;

    /// <summary>Called in each frame after all views have followed their entities. May move only its own object.</summary>
    public virtual void ApplyStateJob(Sceneprop transform, float deltaTime, bool immediately) { }

    /// <summary>The object for views that hang on this one at the given place; the view's own when it offers no such place.</summary>
    public Sceneprop GetParentTransform(int parentId)
    {
        foreach (var root in parentParameters.roots ?? [])
            if (root.parentId == parentId)
                return root.prop;
        return prop;
    }

    public void SimulateParticles(float time, uint seed) => particleSystemSimulation.SimulateParticles(time, seed);

    public void UpdateParticlesSimulation(float deltaTime) => particleSystemSimulation.Update(deltaTime);

    /// <summary>The whole object stands: collects what the view needs of it. Called once for each object.</summary>
    protected virtual void DoValidate() => particleSystemSimulation.Collect(prop);

    protected override void OnCreated()
    {
        DoValidate();
        transform = new InterpolatedTransform(this, interpolationParameters);
    }

    protected void InitializeTransform() => transform.Reset();
}
