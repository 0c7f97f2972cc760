using System.Text;
using Trellic.Event;

namespace Trellic.Buffer;

/// <summary>Keeps events in memory, for programs that store nothing on the disk.</summary>
public sealed class TrellicMemoryBuffer(TrellicBufferArgs args) : ITrellicBuffer
{
    List<TrellicEventData> queue = [];

    public Task Append(TrellicEventData data)
    {
        queue.Add(data);
        return Task.CompletedTask;
    }

    public async Task FlushLines()
    {
        if (queue.Count == 0)
            return;
        var taken = queue;
        queue = [];
        if (!await args.Upload(Encoding.ASCII.GetBytes(string.Concat(taken.Select(static data => data.Encode() + "\n")))))
            queue.AddRange(taken);
    }

    public void Dispose() => queue.Clear();
}
