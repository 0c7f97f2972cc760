using System.CommandLine;
using Backend.Hosting;
using Grpc.Core;

namespace Backend.Operators;

/// <summary>What can be told to a server while it runs.</summary>
internal static class OperatorCommands
{
    public static IEnumerable<Command> Create(Option<string> data)
    {
        var reload = new Command("reload", "Makes the running server read its content again. If something in it is wrong, the old content stays.");
        reload.SetAction((arguments, _) => TalkAsync(arguments.GetValue(data)!, ReloadAsync));
        yield return reload;

        var wait = new Option<int>("--in")
        {
            Description = "Minutes until it begins.",
            HelpName = "minutes",
            DefaultValueFactory = _ => 15,
        };
        var duration = new Option<int>("--for")
        {
            Description = "How many minutes it lasts.",
            HelpName = "minutes",
            DefaultValueFactory = _ => 30,
        };
        var over = new Option<bool>("--over") { Description = "Ends it, or calls it off." };
        foreach (var minutes in new[] { wait, duration })
            minutes.Validators.Add(result =>
            {
                if (TypedCommand.NumberOf(result) is < 0 or > 7 * 24 * 60)
                    result.AddError($"{minutes.Name} wants minutes, a week's at most.");
            });
        var maintenance = new Command("maintenance", "Tells all players when the server rests. Then nobody comes in, and running matches are finished.")
        {
            wait,
            duration,
            over,
        };
        maintenance.SetAction(
            (arguments, _) =>
                TalkAsync(
                    arguments.GetValue(data)!,
                    async line =>
                    {
                        if (arguments.GetValue(over))
                            await line.EndMaintenanceAsync();
                        else
                            await line.AnnounceMaintenanceAsync(
                                TimeSpan.FromMinutes(arguments.GetValue(wait)),
                                TimeSpan.FromMinutes(arguments.GetValue(duration))
                            );
                        Console.WriteLine("The players have been told.");
                        return 0;
                    }
                )
        );
        yield return maintenance;

        var player = new Argument<long>("player") { Description = "His number, as the log has it behind his name." };
        var mayCome = new Option<bool>("--over") { Description = "Lets him in again." };
        var block = new Command("block", "Throws a player out for good, or lets him in again.") { player, mayCome };
        block.SetAction(
            (arguments, _) => TellAsync(arguments.GetValue(data)!, line => line.BlockAsync(arguments.GetValue(player), arguments.GetValue(mayCome)), "Done.")
        );
        yield return block;

        var reward = new Argument<int>("reward") { Description = "Its number in content/backend/rewards.json." };
        var text = new Argument<string>("text") { Description = "Some words to the player, in quotes." };
        var gift = new Command("gift", "Gives a player a reward, which he finds among his news.") { player, reward, text };
        gift.SetAction(
            (arguments, _) =>
                TellAsync(
                    arguments.GetValue(data)!,
                    line => line.SendGiftAsync(arguments.GetValue(player), arguments.GetValue(reward), arguments.GetValue(text)!),
                    "He finds it when he comes the next time."
                )
        );
        yield return gift;
    }

    static Task<int> TellAsync(string data, Func<OperatorLine, Task> tell, string done) =>
        TalkAsync(
            data,
            async line =>
            {
                await tell(line);
                Console.WriteLine(done);
                return 0;
            }
        );

    static async Task<int> ReloadAsync(OperatorLine line)
    {
        if (await line.ReloadContentAsync() is { } faults)
        {
            Console.Error.WriteLine($"{faults}\nThe server goes on with its old content.");
            return 1;
        }
        Console.WriteLine("The server has read its content.");
        return 0;
    }

    static async Task<int> TalkAsync(string data, Func<OperatorLine, Task<int>> talk)
    {
        try
        {
            using var line = new OperatorLine(data, TimeProvider.System);
            return await talk(line);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or RpcException)
        {
            Console.Error.WriteLine(
                fault is not RpcException refusal ? fault.Message
                : refusal.StatusCode is StatusCode.Unavailable or StatusCode.DeadlineExceeded ? $"The server doesn't answer: {refusal.Status.Detail}"
                : refusal.Status.Detail
            );
            return 1;
        }
    }
}
