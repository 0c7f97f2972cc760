using Backend.Configuration;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

internal sealed class BattleCalls(Matches matches, CurrentConfig config) : BattleService.BattleServiceBase
{
    /// <summary>A battle reports what is done in it, and at last its end. It ends the stream.</summary>
    public override async Task Echo(IAsyncStreamReader<Any> requests, IServerStreamWriter<Any> answers, ServerCallContext context)
    {
        _ = long.TryParse(context.RequestHeaders.GetValue("matchId"), out long id);
        var match = matches.Find(id, CallGate.PlayerOf(context)) ?? throw Refusal.NotFound("There is no such match.");
        var done = new PlayerBattleStatistics();
        while (await requests.MoveNext(context.CancellationToken))
        {
            var message = requests.Current;
            if (message.TryUnpack(out BattlePing ping))
            {
                await answers.WriteAsync(Any.Pack(new BattlePong { Ping = ping, Timestamp = Timestamp.FromDateTime(config.Now) }));
            }
            else if (message.TryUnpack(out BattleStatistics statistics))
            {
                done = statistics.Statistics.FirstOrDefault(player => player.PlayerId == match.Player.Id) ?? done;
            }
            else if (message.TryUnpack(out BattleFinishMatchRequest finish))
            {
                await answers.WriteAsync(Any.Pack(matches.Finish(match, finish, done)));
                return;
            }
        }
    }
}
