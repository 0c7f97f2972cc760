using Hollin;
using Orrery.Gameplay;

namespace Orrery.Workshop;

/// <summary>What a map was before each of its last changes.</summary>
sealed class History(MapData map)
{
    const int mostSteps = 50;

    readonly List<(MapData map, int tool)> states = [(map.Clone(), 0)];
    int at,
        version = map.version;

    public bool canUndo => at > 0;
    public bool canRedo => at < states.Count - 1;

    /// <summary>Call it when a change is complete.</summary>
    /// <param name="tool">Where the change can be seen.</param>
    /// <returns>Whether there was one.</returns>
    public bool Note(int tool)
    {
        if (map.version == version)
            return false;
        version = map.version;
        // Who goes another way cannot come back to the one he left.
        states.RemoveRange(at + 1, states.Count - at - 1);
        states.Add((map.Clone(), tool));
        if (states.Count > mostSteps + 1)
            states.RemoveAt(0);
        at = states.Count - 1;
        return true;
    }

    /// <returns>The tool of the change that is gone.</returns>
    public int Undo()
    {
        int tool = states[at].tool;
        GoTo(at - 1);
        return tool;
    }

    /// <returns>The tool of the change that is back.</returns>
    public int Redo()
    {
        GoTo(at + 1);
        return states[at].tool;
    }

    void GoTo(int state)
    {
        at = state;
        DeepCopy.Into(states[at].map, map);
        // Whoever waits for changes sees another one.
        map.version = ++version;
    }
}
