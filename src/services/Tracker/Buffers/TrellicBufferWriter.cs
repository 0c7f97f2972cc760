using System.Text;
using Trellic.Event;

namespace Trellic.Buffer;

/// <summary>Appends lines to a file, which is created with the first line. Any thread.</summary>
sealed class TrellicBufferWriter(string file) : IDisposable
{
    readonly Lock gate = new();
    FileStream? stream;
    bool isClosed;

    /// <returns>False when the file has been closed: the line belongs in the next one.</returns>
    public bool Write(TrellicEventData record)
    {
        lock (gate)
        {
            if (isClosed)
                return false;
            stream ??= new FileStream(file, FileMode.Create, FileAccess.Write, FileShare.None);
            // Written in one piece and at once, so that a killed program loses only the line in progress.
            stream.Write(Encoding.ASCII.GetBytes(record.Encode() + "\n"));
            stream.Flush();
            return true;
        }
    }

    public void Dispose()
    {
        lock (gate)
        {
            isClosed = true;
            stream?.Dispose();
        }
    }
}
