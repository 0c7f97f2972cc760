using Cindermoor.Interop.Identity;
using Grpc.Core;

namespace Orrery.App;

/// <summary>The token that goes with the calls of a session. When it has expired, it logs in again and the calls go on. Any thread.</summary>
/// <param name="login">Brings a new token, or null when the player has to log in himself. Null for calls that end with their token.</param>
public sealed class CallsPass(string token, Func<Task<string?>>? login = null)
{
    // A server that throws out whoever has just come in is not asked again and again.
    const long shortestPauseMilliseconds = 60_000;

    readonly Lock gate = new();
    Task<bool> renewal = Task.FromResult(false);
    long? renewedAt;

    public string token { get; private set; } = token;

    /// <returns>True when a call that was refused with this token may be made again.</returns>
    public Task<bool> TryRenew(RpcException refusal, string refused)
    {
        if (login == null || refusal is not { StatusCode: StatusCode.Unauthenticated, Status.Detail: SessionRefusal.Expired })
            return Task.FromResult(false);
        lock (gate)
        {
            if (token != refused)
                return Task.FromResult(true);
            if (renewal.IsCompleted && (renewedAt == null || Environment.TickCount64 - renewedAt > shortestPauseMilliseconds))
            {
                renewedAt = Environment.TickCount64;
                renewal = Renew(login);
            }
            return renewal;
        }
    }

    async Task<bool> Renew(Func<Task<string?>> login)
    {
        if (await login().ConfigureAwait(false) is not { Length: > 0 } fresh)
            return false;
        lock (gate)
            token = fresh;
        return true;
    }
}
