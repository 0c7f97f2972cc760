using Backend.Configuration;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

internal sealed class GameConfigCalls(CurrentConfig config) : GameConfigService.GameConfigServiceBase
{
    public override Task<ConfigDbResponse> GetGameConfigs(Empty request, ServerCallContext context) =>
        Task.FromResult(new ConfigDbResponse { Config = config.Current.Tables });

    public override Task<ConfigDbHeaderResponse> GetGameConfigHeaders(Empty request, ServerCallContext context) =>
        Task.FromResult(new ConfigDbHeaderResponse { Header = config.Current.Header });
}
