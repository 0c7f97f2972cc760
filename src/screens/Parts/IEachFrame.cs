namespace Hollin.Screens;

/// <summary>A part or module that is updated in each frame, from the start of its show until the start of its hide.</summary>
public interface IEachFrame
{
    /// <param name="seconds">Real time since the previous frame, whatever the game's speed.</param>
    void OnFrame(float seconds);
}

/// <summary>Like <see cref="IEachFrame"/>, but after all other updates and just before the layout. For parts that follow something that moves.</summary>
public interface IEachFrameLate
{
    /// <inheritdoc cref="IEachFrame.OnFrame"/>
    void OnLateFrame(float seconds);
}
