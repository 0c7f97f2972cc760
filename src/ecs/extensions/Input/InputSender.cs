namespace Loam.ECS.Essentials.Input;

/// <summary>Sends the markers of one kind, not more often than allowed: the newest one wins.</summary>
abstract class InputSender
{
    public abstract void Execute(InputFeature feature, INetworkModuleBase network, Func<Entity>? getPlayer, float deltaTime);
}

sealed class InputSender<T>(RPCId rpcId, float delayBetweenEvents) : InputSender
    where T : unmanaged, IPointerInput
{
    float delayTimer;
    T? currentMarker;

    public override void Execute(InputFeature feature, INetworkModuleBase network, Func<Entity>? getPlayer, float deltaTime)
    {
        if (feature.world.GetMarker(out T marker))
            currentMarker = marker;
        delayTimer -= deltaTime;
        if (delayTimer > 0f || currentMarker is not { } newest)
            return;
        currentMarker = null;
        delayTimer = delayBetweenEvents;
        if (getPlayer != null)
            network.RPC(feature, rpcId, getPlayer(), newest);
    }
}

/// <summary>Sends after the recognizer, in the same frame.</summary>
public sealed class SendMessagesSystem : SystemBase, IUpdate
{
    InputFeature feature = null!;

    public override void OnConstruct() => this.GetFeature(out feature);

    public void Update(in float deltaTime) => feature.Execute(deltaTime);
}
