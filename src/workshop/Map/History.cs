using Hollin;
using Orrery.Gameplay;

namespace Orrery.Workshop;

/// <summary>What a map was before each of its last changes.</summary>
sealed class History(MapData map)
{
    const int mostSteps = 50;

    readonly List<MapData> states = [map.Clone()];
    int at,
        version = map.version;

    public bool canUndo => at > 0;
    public bool canRedo => at < states.Count - 1;

    /// <summary>Call it when a change is complete.</summary>
    /// <returns>Whether there was one.</returns>
    public bool Note()
    {
        if (map.version == version)
            return false;
        version = map.version;
        // Who goes another way cannot come back to the one he left.
        states.RemoveRange(at + 1, states.Count - at - 1);
        states.Add(map.Clone());
        if (states.Count > mostSteps + 1)
            states.RemoveAt(0);
        at = states.Count - 1;
        return true;
    }

    public void Undo() => GoTo(at - 1);

    public void Redo() => GoTo(at + 1);

    void GoTo(int state)
    {
        at = state;
        DeepCopy.Into(states[at], map);
        // Whoever waits for changes sees another one.
        map.version = ++version;
    }
}
