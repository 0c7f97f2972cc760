using Cindermoor.Interop.Identity;
using Grpc.Core;
using Orrery.App;

namespace Orrery;

/// <summary>
/// What the server tells by itself while the player is logged in, on the main thread. Nothing is told twice, nor kept
/// for those who subscribe later. After a lost connection it listens again: what was said meanwhile is gone.
/// </summary>
public sealed class ServerEvents : IDisposable
{
    const float secondsBeforeReopening = 5f;

    readonly Session session;
    CancellationTokenSource? listenerCancellation;

    /// <summary>
    /// Answers up to now may be older than what the player has: raised after all news about that, and when a connection is
    /// new, since what was said before it may have been missed.
    /// </summary>
    public event Action? holdingsOutdatedEvent;

    public event Action<Pong>? pingEvent;
    public event Action<ReloadRequest>? reloadEvent;
    public event Action<MaintenanceChange>? maintenanceEvent;
    public event Action<CardAdded>? cardAddedEvent;
    public event Action<CardRemoved>? cardRemovedEvent;
    public event Action<CardSkinAdded>? cardSkinAddedEvent;
    public event Action<CardSkinRemoved>? cardSkinRemovedEvent;
    public event Action<DoubleLogin>? doubleLoginEvent;
    public event Action<QuestsUpdated>? questsUpdatedEvent;
    public event Action<OffChainVoucherAdded>? offChainVoucherAddedEvent;
    public event Action<RankUpProcessed>? rankUpProcessedEvent;
    public event Action<GetCastlesResponse>? castlesUpdateEvent;

    /// <summary>The lord's id.</summary>
    public event Action<ulong>? lordRemovedEvent;

    public event Action<Lord>? lordAddedEvent;
    public event Action<Lord>? lordUpdateEvent;
    public event Action<TokenOnChainVoucher>? onChainVoucherAdded;
    public event Action<IReadOnlyList<Token>>? onTokenWalletChanged;

    /// <summary>The session has ended on the server. It does not come back by itself.</summary>
    public event Action? unauthenticatedEvent;

    public event Action? unavailableEvent;

    /// <summary>Nobody listens any more until the next login.</summary>
    public event Action? cannotRecoverConnectionEvent;

    internal ServerEvents(Session session)
    {
        this.session = session;
        session.statusChanged += OnSessionStatusChanged;
    }

    public void Dispose()
    {
        session.statusChanged -= OnSessionStatusChanged;
        Unsubscribe();
    }

    /// <summary>
    /// A machine that has changed from cable to wireless has another address. Its lines are dead then, and it takes the system half a
    /// minute to find out.
    /// </summary>
    internal void ListenAnew()
    {
        if (listenerCancellation != null)
            Subscribe();
    }

    void OnSessionStatusChanged(Session _, Session.Status status)
    {
        if (status == Session.Status.LoggedIn)
            Subscribe();
        else
            Unsubscribe();
    }

    void Subscribe()
    {
        Unsubscribe();
        listenerCancellation = new CancellationTokenSource();
        Listener(listenerCancellation.Token).Forget();
    }

    void Unsubscribe()
    {
        listenerCancellation?.Cancel();
        listenerCancellation?.Dispose();
        listenerCancellation = null;
    }

    async Task Listener(CancellationToken cancellationToken)
    {
        while (await Listen(cancellationToken))
            await Engine.current.frame.Delay(secondsBeforeReopening, cancel: cancellationToken);
        Guard(cannotRecoverConnectionEvent);
    }

    /// <returns>False when there is no sense in listening again.</returns>
    async Task<bool> Listen(CancellationToken cancellationToken)
    {
        var pass = session.pass!;
        string token = pass.token;
        try
        {
            using var call = session.services.system.Subscribe(Net.Empty, cancellationToken: cancellationToken);
            for (bool isFirst = true; await call.ResponseStream.MoveNext(cancellationToken).MayOutliveUs(); isFirst = false)
            {
                // The session may have ended while this waited for the main thread.
                cancellationToken.ThrowIfCancellationRequested();
                if (isFirst)
                    Guard(holdingsOutdatedEvent);
                Tell(call.ResponseStream.Current);
            }
        }
        catch (Exception) when (cancellationToken.IsCancellationRequested)
        {
            return false;
        }
        catch (RpcException e) when (e.StatusCode == StatusCode.Unauthenticated)
        {
            if (await pass.TryRenew(e, token))
                return true;
            if (!cancellationToken.IsCancellationRequested)
                Guard(unauthenticatedEvent);
            return false;
        }
        catch (RpcException e) when (e is { StatusCode: StatusCode.PermissionDenied, Status.Detail: SessionRefusal.Closed })
        {
            // Also out of a battle, which is lost without him. The new start tells him why.
            AppUtils.ReloadGame();
            return false;
        }
        catch (RpcException e)
        {
            Log.Info($"The server's news have stopped: {e.StatusCode}. {e.Status.Detail}");
            if (e.StatusCode == StatusCode.Unavailable)
                Guard(unavailableEvent);
        }
        return true;
    }

    void Tell(SystemEvent news)
    {
        switch (news.EventTypeCase)
        {
            case SystemEvent.EventTypeOneofCase.Pong:
                Guard(pingEvent, news.Pong);
                break;
            case SystemEvent.EventTypeOneofCase.ReloadRequest:
                Guard(reloadEvent, news.ReloadRequest);
                break;
            case SystemEvent.EventTypeOneofCase.MaintenanceChange:
                Guard(maintenanceEvent, news.MaintenanceChange);
                break;
            case SystemEvent.EventTypeOneofCase.DoubleLogin:
                Guard(doubleLoginEvent, news.DoubleLogin);
                break;
            case SystemEvent.EventTypeOneofCase.QuestsUpdated:
                Guard(questsUpdatedEvent, news.QuestsUpdated);
                break;
            case SystemEvent.EventTypeOneofCase.None:
                break;
            default:
                TellOfHoldings(news);
                Guard(holdingsOutdatedEvent);
                break;
        }
    }

    void TellOfHoldings(SystemEvent news)
    {
        switch (news.EventTypeCase)
        {
            case SystemEvent.EventTypeOneofCase.CardAdded:
                Guard(cardAddedEvent, news.CardAdded);
                break;
            case SystemEvent.EventTypeOneofCase.CardRemoved:
                Guard(cardRemovedEvent, news.CardRemoved);
                break;
            case SystemEvent.EventTypeOneofCase.CardSkinAdded:
                Guard(cardSkinAddedEvent, news.CardSkinAdded);
                break;
            case SystemEvent.EventTypeOneofCase.CardSkinRemoved:
                Guard(cardSkinRemovedEvent, news.CardSkinRemoved);
                break;
            case SystemEvent.EventTypeOneofCase.OffChainVoucherAdded:
                Guard(offChainVoucherAddedEvent, news.OffChainVoucherAdded);
                break;
            case SystemEvent.EventTypeOneofCase.RankUpProcessed:
                Guard(rankUpProcessedEvent, news.RankUpProcessed);
                break;
            case SystemEvent.EventTypeOneofCase.CastlesUpdate:
                Guard(castlesUpdateEvent, news.CastlesUpdate.Result);
                break;
            case SystemEvent.EventTypeOneofCase.LordRemoved:
                Guard(lordRemovedEvent, news.LordRemoved.LordId);
                break;
            case SystemEvent.EventTypeOneofCase.LordAdded:
                Guard(lordAddedEvent, news.LordAdded.Lord);
                break;
            case SystemEvent.EventTypeOneofCase.LordUpdate:
                Guard(lordUpdateEvent, news.LordUpdate.Lord);
                break;
            case SystemEvent.EventTypeOneofCase.OnChainVoucherAdded:
                Guard(onChainVoucherAdded, news.OnChainVoucherAdded.Voucher);
                break;
            case SystemEvent.EventTypeOneofCase.TokenWalletChanged:
                Guard(onTokenWalletChanged, news.TokenWalletChanged.Token);
                break;
        }
    }

    // One who fails keeps neither the others nor the next news from being told.
    static void Guard<T>(Action<T>? handlers, T news)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
            Guard(() => handler(news));
    }

    static void Guard(Action? handlers)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}
