namespace Hollin;

/// <summary>How much less is drawn of a scene to which nobody pays attention.</summary>
/// <param name="rate">Pictures a second.</param>
/// <param name="scale">Width and height of its picture, compared with the usual ones.</param>
public readonly record struct SceneRest(float rate, float scale);
