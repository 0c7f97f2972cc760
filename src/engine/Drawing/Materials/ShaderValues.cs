namespace Hollin;

/// <summary>Named values for a shader. Those of a single renderer override those of its material.</summary>
public sealed class ShaderValues
{
    readonly record struct Entry(string name, UniformType type, float4 number, Texture? texture);

    readonly List<Entry> entries = [];

    public bool isEmpty => entries.Count == 0;

    public void Set(string name, float value) => Put(new Entry(name, UniformType.Float, new float4(value, 0, 0, 0), null));

    public void Set(string name, float4 value) => Put(new Entry(name, UniformType.Float4, value, null));

    public void Set(string name, Color value) => Set(name, new float4(value.r, value.g, value.b, value.a));

    public void Set(string name, Texture value) => Put(new Entry(name, UniformType.Sampler, default, value));

    public bool TryGet(string name, out float value)
    {
        bool found = TryGet(name, out float4 all);
        value = all.x;
        return found;
    }

    public bool TryGet(string name, out float4 value)
    {
        int at = IndexOf(name);
        value = at < 0 ? default : entries[at].number;
        return at >= 0 && entries[at].texture == null;
    }

    public bool TryGet(string name, out Color value)
    {
        bool found = TryGet(name, out float4 all);
        value = new Color(all.x, all.y, all.z, all.w);
        return found;
    }

    public void Remove(string name)
    {
        if (IndexOf(name) is >= 0 and var at)
            entries.RemoveAt(at);
    }

    public void Clear() => entries.Clear();

    public void CopyTo(ShaderValues other)
    {
        other.entries.Clear();
        other.entries.AddRange(entries);
    }

    public void ApplyTo(Shader shader)
    {
        for (int i = 0; i < entries.Count; i++)
        {
            var entry = entries[i];
            if (entry.texture != null)
                shader.Set(entry.name, entry.texture);
            else if (entry.type == UniformType.Float)
                shader.Set(entry.name, entry.number.x);
            else
                shader.Set(entry.name, entry.number);
        }
    }

    /// <summary>Resets values that nothing else would set, so that the values of one renderer don't affect the next one.</summary>
    internal void ResetExcept(Shader shader, ShaderValues others)
    {
        foreach (var entry in entries)
        {
            if (entry.texture != null || others.IndexOf(entry.name) >= 0)
                continue;
            if (entry.type == UniformType.Float)
                shader.Set(entry.name, 0f);
            else
                shader.Set(entry.name, float4.zero);
        }
    }

    void Put(Entry entry)
    {
        int at = IndexOf(entry.name);
        if (at < 0)
            entries.Add(entry);
        else
            entries[at] = entry;
    }

    int IndexOf(string name)
    {
        for (int i = 0; i < entries.Count; i++)
            if (entries[i].name == name)
                return i;
        return -1;
    }
}
