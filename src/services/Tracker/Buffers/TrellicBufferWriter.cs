using System.Text;
using Trellic.Event;

namespace Trellic.Buffer;

/// <summary>Appends lines to one file, which comes into being with the first of them. Any thread.</summary>
sealed class TrellicBufferWriter(string file) : IDisposable
{
    readonly Lock turn = new();
    FileStream? stream;
    bool isClosed;

    /// <returns>False when the file has been closed: the line belongs to the next one.</returns>
    public bool Write(TrellicEventData record)
    {
        lock (turn)
        {
            if (isClosed)
                return false;
            stream ??= new FileStream(file, FileMode.Create, FileAccess.Write, FileShare.None);
            // In one piece and at once: a program that is killed loses at most the line in progress.
            stream.Write(Encoding.ASCII.GetBytes(record.Encode() + "\n"));
            stream.Flush();
            return true;
        }
    }

    public void Dispose()
    {
        lock (turn)
        {
            isClosed = true;
            stream?.Dispose();
        }
    }
}
