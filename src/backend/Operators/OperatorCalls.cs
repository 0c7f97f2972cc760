using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Operators;

internal sealed class OperatorCalls(Maintenance maintenance, ILogger<OperatorCalls> log) : OperatorService.OperatorServiceBase
{
    public override Task<Empty> AnnounceMaintenance(MaintenanceChange request, ServerCallContext context)
    {
        if (request.IsMaintenance && (request.StartTime is null || request.Duration is null))
            throw Rules.Refusal.BadRequest("A maintenance has a beginning and a length.");
        maintenance.Announce(request);
        if (request.IsMaintenance)
            log.LogInformation(
                "Nobody comes in from {Start:yyyy-MM-dd HH:mm} UTC on, for {Duration}.",
                request.StartTime.ToDateTime(),
                request.Duration.ToTimeSpan()
            );
        else
            log.LogInformation("The maintenance is over.");
        return Task.FromResult(new Empty());
    }
}
