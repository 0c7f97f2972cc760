using Grpc.Core;

namespace Orrery.Meta;

/// <summary>What a token costs in dollars, for prices that are set in dollars and paid in tokens.</summary>
public sealed class TokenChangeRate : IMetagameService
{
    readonly Refetch refetch;
    CancellationTokenSource? cancellation;
    Task? refreshing;
    int refreshIntervalSeconds;

    public TokenChangeRate() => refetch = new Refetch(UpdateCmRate);

    /// <summary>Null until the first answer.</summary>
    public ObservableValue<CmRateResponse?> cmRate { get; } = new();

    public Task OnGameLoad()
    {
        cancellation = new CancellationTokenSource();
        refreshIntervalSeconds = ServerConfigs.GetCMRateUpdateIntervalSeconds();
        Engine.current.frame.Interval(1, _ => RefreshCmRate().Forget(), unscaled: true, cancellation.Token);
        return Task.CompletedTask;
    }

    public Task OnGameUnload()
    {
        cancellation?.Cancel();
        cancellation = null;
        return Task.CompletedTask;
    }

    public void Tick(long tick) { }

    /// <summary>Fetches the rate if the last one is outdated.</summary>
    public Task RefreshCmRate() =>
        refetch.FetchIfDue(cmRate.Value is not { } rate || rate.Updated.ToDateTime().AddSeconds(refreshIntervalSeconds) < Server.now);

    /// <summary>Never fails: without an answer the last rate stays.</summary>
    public Task UpdateCmRate() => refreshing is { IsCompleted: false } ? refreshing : refreshing = Fetch();

    /// <summary>Buys at the rate that the player has seen. If the server refuses, it throws and fetches the rate, which may have changed.</summary>
    /// <param name="call">Receives the rate's id.</param>
    public async Task<T> Buy<T>(Func<long, AsyncUnaryCall<T>> call)
    {
        try
        {
            return await Server.Change(call(cmRate.Value?.Id ?? 0));
        }
        catch (RpcException)
        {
            UpdateCmRate().Forget();
            throw;
        }
    }

    /// <summary>Converts dollars to tokens, rounded away from zero to a whole number; null while no rate is known.</summary>
    public static decimal? ApplyRate(decimal dollars)
    {
        if (Metagame.tokenChangeRate.cmRate.Value?.UsdPrice is not { } price || (decimal)price <= 0)
            return null;
        decimal tokens = dollars / price;
        return tokens > 0 ? decimal.Ceiling(tokens) : decimal.Floor(tokens);
    }

    /// <inheritdoc cref="ApplyRate(decimal)"/>
    public static decimal? ApplyRate(double dollars) => ApplyRate((decimal)dollars);

    async Task Fetch()
    {
        try
        {
            cmRate.Value = await Server.calls.system.GetCmRateAsync(new CmRateRequest(), cancellationToken: cancellation?.Token ?? default);
        }
        catch (RpcException e)
        {
            Log.Info($"The token rate is unavailable: {e.Status.StatusCode}.");
        }
    }
}
