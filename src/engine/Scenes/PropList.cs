using System.Collections;

namespace Hollin;

/// <summary>
/// An ordered list of sibling objects, from which removal is fast. Objects can be added and destroyed during <c>foreach</c>. Added ones are visited too.
/// </summary>
public sealed class PropList : IReadOnlyList<Sceneprop>
{
    internal static readonly PropList empty = new();

    readonly List<Sceneprop?> slots = [];
    int gaps,
        enumerators;

    public int Count
    {
        get
        {
            CloseGaps();
            return slots.Count - gaps;
        }
    }

    public Sceneprop this[int index]
    {
        get
        {
            CloseGaps();
            if (gaps == 0)
                return slots[index]!;
            // The list is being enumerated, so its gaps can't be removed now.
            foreach (var prop in slots)
                if (prop != null && index-- == 0)
                    return prop;
            throw new ArgumentOutOfRangeException(nameof(index));
        }
    }

    public Enumerator GetEnumerator() => new(this);

    IEnumerator<Sceneprop> IEnumerable<Sceneprop>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    internal void Add(Sceneprop prop)
    {
        prop.slot = slots.Count;
        slots.Add(prop);
    }

    internal void Remove(Sceneprop prop)
    {
        if (prop.slot >= slots.Count || slots[prop.slot] != prop)
            return;
        slots[prop.slot] = null;
        gaps++;
    }

    void CloseGaps()
    {
        if (gaps == 0 || enumerators > 0)
            return;
        int left = 0;
        for (int i = 0; i < slots.Count; i++)
        {
            if (slots[i] is not { } prop)
                continue;
            prop.slot = left;
            slots[left++] = prop;
        }
        slots.RemoveRange(left, slots.Count - left);
        gaps = 0;
    }

    public struct Enumerator : IEnumerator<Sceneprop>
    {
        readonly PropList list;
        int index;

        internal Enumerator(PropList list)
        {
            this.list = list;
            list.CloseGaps();
            list.enumerators++;
            index = -1;
        }

        public readonly Sceneprop Current => list.slots[index]!;
        readonly object IEnumerator.Current => Current;

        public bool MoveNext()
        {
            while (++index < list.slots.Count)
                if (list.slots[index] != null)
                    return true;
            return false;
        }

        public readonly void Dispose() => list.enumerators--;

        public void Reset() => index = -1;
    }
}
