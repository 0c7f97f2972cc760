using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

/// <summary>Castles can be looked at; what happens in them isn't served yet, and its feature flag is off.</summary>
internal sealed class CastleCalls : CastleService.CastleServiceBase
{
    public override Task<Empty> UpdateCastles(Empty request, ServerCallContext context) => Task.FromResult(new Empty());

    public override Task<GetCastlesResponse> GetCastles(Empty request, ServerCallContext context) =>
        Task.FromResult(CallGate.PlayerOf(context).State.Castles ?? new GetCastlesResponse());
}
