using Grpc.Core;
using Grpc.Core.Interceptors;

namespace Orrery.App;

/// <summary>
/// Lets one unary call run at a time, in the order in which they were made, over all clients: the server sees changes in
/// the order of the player's presses. Streams do not wait. The next call leaves as soon as the last has ended, on whatever
/// thread that is; who awaits an answer on the main thread goes on there, but not once the session has ended.
/// </summary>
/// <param name="end">Cuts off the client's unary calls, also those whose turn has not come.</param>
/// <param name="pass">Lets a call that was refused for an expired session through after all.</param>
public sealed class CallsThrottle(CancellationToken end, CallsPass? pass = null) : Interceptor
{
    static readonly TimeSpan longestCall = TimeSpan.FromSeconds(30);
    static readonly Lock turn = new();

    /// <summary>Ends with the last call that was made so far.</summary>
    static Task asyncCallQueue = Task.CompletedTask;

    /// <summary>Ends when all calls that were made so far have been answered, or have failed.</summary>
    public static Task UntilAnswered()
    {
        lock (turn)
            return asyncCallQueue;
    }

    public override AsyncUnaryCall<TResponse> AsyncUnaryCall<TRequest, TResponse>(
        TRequest request,
        ClientInterceptorContext<TRequest, TResponse> context,
        AsyncUnaryCallContinuation<TRequest, TResponse> continuation
    )
    {
        var call = new AsyncCallWrapper<TRequest, TResponse>(request, context, continuation, pass, end);
        lock (turn)
            asyncCallQueue = call.RunAfter(asyncCallQueue);
        return call.handle;
    }

    sealed class AsyncCallWrapper<TRequest, TResponse>(
        TRequest request,
        ClientInterceptorContext<TRequest, TResponse> context,
        AsyncUnaryCallContinuation<TRequest, TResponse> continuation,
        CallsPass? pass,
        CancellationToken end
    )
        where TRequest : class
        where TResponse : class
    {
        readonly SynchronizationContext? caller = SynchronizationContext.Current;

        // A caller with a thread of his own goes on at once when he is handed the answer there.
        readonly TaskCompletionSource<TResponse> responsePromise = new(
            SynchronizationContext.Current == null ? TaskCreationOptions.RunContinuationsAsynchronously : TaskCreationOptions.None
        );
        readonly TaskCompletionSource<Metadata> headersPromise = new(TaskCreationOptions.RunContinuationsAsynchronously);
        AsyncUnaryCall<TResponse>? call;
        Status status;
        Metadata trailers = [];

        public AsyncUnaryCall<TResponse> handle => new(responsePromise.Task, headersPromise.Task, () => status, () => trailers, () => call?.Dispose());

        public async Task RunAfter(Task earlier)
        {
            await earlier.ConfigureAwait(ConfigureAwaitOptions.ForceYielding);
            try
            {
                var response = await CallWithPass().ConfigureAwait(false);
                (status, trailers) = (call!.GetStatus(), call.GetTrailers());
                if (caller == null)
                    responsePromise.SetResult(response);
                else
                    caller.Post(_ => HandOver(response), null);
            }
            catch (Exception e) when (e is OperationCanceledException or ObjectDisposedException)
            {
                // The client was released before it was this call's turn.
                Fail(SessionHasEnded());
            }
            catch (Exception e)
            {
                Fail(e);
            }
        }

        async Task<TResponse> CallWithPass()
        {
            string? token = pass?.token;
            try
            {
                return await Call().ConfigureAwait(false);
            }
            catch (RpcException refusal) when (refusal.StatusCode == StatusCode.Unauthenticated && pass != null)
            {
                // The server has done nothing yet, so the call can't count twice.
                if (!await pass.TryRenew(refusal, token!).ConfigureAwait(false))
                    throw;
                return await Call().ConfigureAwait(false);
            }
        }

        async Task<TResponse> Call()
        {
            end.ThrowIfCancellationRequested();
            call = continuation(request, WithDeadline(context));
            using var cut = end.Register(call.Dispose);
            // Nobody awaits the answer of a call whose headers have failed.
            _ = call.ResponseAsync.ContinueWith(
                static answer => _ = answer.Exception,
                CancellationToken.None,
                TaskContinuationOptions.OnlyOnFaulted,
                TaskScheduler.Default
            );
            var headers = await call.ResponseHeadersAsync.ConfigureAwait(false);
            var response = await call.ResponseAsync.ConfigureAwait(false);
            headersPromise.SetResult(headers);
            return response;
        }

        // The client may have been released while the answer waited for its caller's thread.
        void HandOver(TResponse response)
        {
            if (end.IsCancellationRequested)
                Fail(SessionHasEnded());
            else
                responsePromise.SetResult(response);
        }

        static RpcException SessionHasEnded() => new(new Status(StatusCode.Cancelled, "The session has ended."));

        void Fail(Exception e)
        {
            (status, trailers) = e is RpcException failure ? (failure.Status, failure.Trailers) : (new Status(StatusCode.Internal, e.Message), trailers);
            headersPromise.TrySetException(e);
            responsePromise.TrySetException(e);
            // Whoever only wants the answer has heard of it already.
            _ = headersPromise.Task.Exception;
            // Whoever has cancelled it may not wait any more.
            if (status.StatusCode == StatusCode.Cancelled)
                _ = responsePromise.Task.Exception;
        }

        // One call without an end would hold up all that follow.
        static ClientInterceptorContext<TRequest, TResponse> WithDeadline(ClientInterceptorContext<TRequest, TResponse> context) =>
            context.Options.Deadline != null ? context : new(context.Method, context.Host, context.Options.WithDeadline(DateTime.UtcNow + longestCall));
    }
}
