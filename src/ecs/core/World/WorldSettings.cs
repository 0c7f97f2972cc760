namespace Loam.ECS;

public struct WorldSettings()
{
    public static WorldSettings Default => new();

    /// <summary>Worlds get copies of the features, so that several can share one feature list.</summary>
    public bool createInstanceForFeatures = true;
    public bool useJobsForViews = true;
    public bool turnOffViews;
    public FrameFixBehaviour frameFixType;
    public int frameFixValue;

    /// <summary>Runs the late visual pass also while older ticks are simulated again.</summary>
    public bool updateVisualWhileRollback = true;
    public WorldViewsSettings viewsSettings;
}

public struct WorldViewsSettings
{
    /// <summary>Keeps a copy of the state from before each frame's ticks, for views to interpolate from.</summary>
    public bool interpolationState;
    public bool hollinNoViewProviderDisableJobs;
    public bool hollinDrawMeshProviderDisableJobs;
    public bool hollinScenepropProviderDisableJobs;
    public bool hollinParticlesProviderDisableJobs;
}

/// <summary>Read by debugging tools only.</summary>
public struct WorldDebugSettings()
{
    public static WorldDebugSettings Default => new();

    public bool createScenepropsRepresentation;
    public bool collectStatistic;
    public bool showViewsOnScene = true;
}
