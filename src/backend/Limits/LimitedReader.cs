using System.Buffers;
using System.IO.Pipelines;

namespace Backend.Limits;

/// <summary>
/// Reads a connection only as fast as its player, or before a login its household, may send. That also holds for what never becomes a request, such as
/// control frames.
/// </summary>
internal sealed class LimitedReader(IDuplexPipe connection, Func<long, TimeSpan> acquire) : PipeReader, IDuplexPipe
{
    readonly PipeReader reader = connection.Input;
    ReadOnlySequence<byte> buffer;

    /// <summary>How many bytes of the buffer were counted. Negative when some were read before.</summary>
    long countedBytes;

    public PipeReader Input => this;
    public PipeWriter Output => connection.Output;

    /// <summary>Counts what has arrived before anybody sees it. Otherwise hundreds of new connections could be served at once.</summary>
    public override async ValueTask<ReadResult> ReadAsync(CancellationToken cancellation = default)
    {
        var result = await reader.ReadAsync(cancellation);
        long newBytes = result.Buffer.Length - countedBytes;
        if (newBytes > 0)
        {
            countedBytes += newBytes;
            if (acquire(newBytes) is var delay && delay > TimeSpan.Zero)
            {
                reader.AdvanceTo(result.Buffer.Start);
                await Task.Delay(delay, cancellation);
                result = await reader.ReadAsync(cancellation);
            }
        }
        buffer = result.Buffer;
        return result;
    }

    public override bool TryRead(out ReadResult result)
    {
        bool hasRead = reader.TryRead(out result);
        buffer = result.Buffer;
        return hasRead;
    }

    public override void AdvanceTo(SequencePosition consumed) => AdvanceTo(consumed, consumed);

    public override void AdvanceTo(SequencePosition consumed, SequencePosition examined)
    {
        countedBytes -= buffer.Slice(0, consumed).Length;
        buffer = default;
        reader.AdvanceTo(consumed, examined);
    }

    public override void CancelPendingRead() => reader.CancelPendingRead();

    public override void Complete(Exception? exception = null) => reader.Complete(exception);
}
