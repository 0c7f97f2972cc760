namespace Hollin.Look;

/// <summary>Shader programs that all pictures of an engine share; nobody disposes them. Main thread only.</summary>
static class SharedPrograms
{
    // PERF: a new picture that builds its own costs some 100 ms where the processor draws.
    static readonly Dictionary<string, Shader> built = [];
    static Engine? builtFor;

    public static Shader Get(string name, Func<Shader> create)
    {
        if (builtFor != Engine.current)
            built.Clear();
        builtFor = Engine.current;
        return built.TryGetValue(name, out var known) ? known : built[name] = create();
    }
}
