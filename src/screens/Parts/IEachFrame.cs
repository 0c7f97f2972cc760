namespace Hollin.Screens;

/// <summary>A part or module with a step in each frame, from the beginning of its show to the beginning of its hide.</summary>
public interface IEachFrame
{
    /// <param name="seconds">Real time since the frame before; pause and speed of the game do not change it.</param>
    void OnFrame(float seconds);
}

/// <summary>The same after all other work of the frame, just before sizes are settled: for what follows something that moves.</summary>
public interface IEachFrameLate
{
    /// <inheritdoc cref="IEachFrame.OnFrame"/>
    void OnLateFrame(float seconds);
}
