using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Cindermoor.Interop;
using Client;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;
using Hollin;
using Hollin.Desktop;
using Hollin.Screens;
using Loam.ECS;
using Orrery.UI;

namespace Orrery.Benchmarks.Faults;

using Console = System.Console;

/// <summary>
/// The whole game in its own process and window, which tells on its output what the player sees and has, and does what the lines
/// of its input say. <see cref="StartedGame"/> is the other end.
/// </summary>
static partial class OrderedGame
{
    public const string command = "ordered-game";

    /// <summary>Begins the lines that aren't the log's.</summary>
    public const char mark = '=';

    static readonly Empty empty = new();

    // Each time another deed, and another offer.
    static int deeds;

    static int pictures;

    public static int Run(string dataFolder)
    {
        new Thread(ReadOrders) { IsBackground = true }.Start();
        // Its own program, with all that this does before and after the game.
        var program = typeof(GameClient).Assembly.EntryPoint!;
        string size = Environment.GetEnvironmentVariable("SIZE") ?? "320x180";
        return (int)program.Invoke(null, [(string[])["--data", dataFolder, "--size", size]])!;
    }

    static void ReadOrders()
    {
        while (!Engine.isRunning || Engine.current.frame is null)
            Thread.Sleep(1);
        var engine = Engine.current;
        engine.frame.Post(() => Watch(engine).Forget());
        while (Console.ReadLine() is { } order)
            engine.frame.Post(() => Obey(order).Forget());
        // Whoever has started this game is gone.
        engine.frame.Post(engine.Quit);
    }

    static void Tell(string kind, string text) => Console.WriteLine($"{mark}{kind} {text.ReplaceLineEndings(" ")}");

    /// <summary>Goes on to the main screen by itself, and says where the player is.</summary>
    static async Task Watch(Engine engine)
    {
        for (string told = ""; !engine.isQuitting; await engine.frame.NextFrame())
        {
            pictures += engine.drawing.hasNewPicture ? 1 : 0;
            if (!ScreenStack.isRunning)
                continue;
            var stack = ScreenStack.current;
            if (stack.Focused is not { State: PartState.Shown } screen || (screen is MainScreen && stack.Find<LoaderScreen>() != null))
                continue;
            string seen = screen is PopupScreen ? string.Join(' ', screen.FindAll<Label>().Select(static label => label.Shown)) : screen.Name;
            if (seen != told)
                Tell(screen is PopupScreen ? "reads" : "sees", told = seen);
            stack.HideNews();
            if (screen is GDPRScreen or UI.LoginScreen or PopupScreen)
                Find(screen, "Continue", "Play as guest", "OK")?.Press();
        }
    }

    static Button? Find(Screen screen, params string[] texts) => screen.Find<Button>(button => button.IsUsable && texts.Contains(button.Text.ToString()));

    static async Task Obey(string order)
    {
        try
        {
            switch (order.Split(' ', 2))
            {
                case ["press", var text]:
                    Find(ScreenStack.current.Focused!, text)!.Press();
                    break;
                case ["click", var text]:
                    await Click(Find(ScreenStack.current.Focused!, text)!);
                    break;
                case ["state"]:
                    Tell("state", $"{Environment.WorkingSet / 1_000_000} {pictures} {(int)Environment.CpuUsage.TotalTime.TotalSeconds}");
                    break;
                case ["tick"]:
                    Tell("tick", $"{(long)Worlds.currentWorld.GetCurrentTick()}");
                    break;
                case ["holds"]:
                    await TellHoldings();
                    break;
                case ["live"]:
                    while (true)
                        await Do(Deed.all[deeds++ % Deed.all.Length].Name);
                case [var deed]:
                    await Do(deed);
                    break;
            }
        }
        catch (Exception e) when (e is RpcException or OperationCanceledException)
        {
            Tell("refused", e.Message);
        }
    }

    /// <summary>With the real pointer; tells how many seconds later the button has noticed.</summary>
    static async Task Click(Button button)
    {
        GameWindow.TakeFocus();
        await Engine.current.frame.NextFrame();
        long start = Stopwatch.GetTimestamp();
        Pointer.Press(button.ScreenBounds.center * ScreenStack.current.PixelsPerUnit);
        while (!button.IsPressed)
            await Engine.current.frame.NextFrame();
        Tell("pressed", Stopwatch.GetElapsedTime(start).TotalSeconds.ToString(CultureInfo.InvariantCulture));
        Pointer.Release();
    }

    static async Task TellHoldings()
    {
        var services = Session.current.services;
        Tell("holds", Holdings.Of(await services.bulkData.GetAllAsync(empty), await services.inventory.GetElixirsAsync(empty)).ToString());
    }

    static async Task Do(string deed)
    {
        var all = await Session.current.services.bulkData.GetAllAsync(empty);
        var services = Session.current.services;
        Tell("begins", deed);
        switch (deed)
        {
            case "upgrade":
                // The lowest can still rise.
                var card = all
                    .Cards.Cards.Where(static card => !card.IsTraining && !card.IsInExpedition && Fighter().IsMatch($"{card.UnitId}"))
                    .MinBy(static card => card.Level)!;
                await services.inventory.UpgradeCardLevelAsync(new CardUpgradeLevelRequest { Id = card.Id, LevelCount = 1 });
                break;
            case "purchase":
                await services.shop.BuyItemAsync(new BuyItemRequest { Sku = deeds % 2 == 0 ? "shards-medium" : "card-chest" });
                break;
            case "claim":
                var board = all.CurrentQuests.Quests.First(static board => board.Points.Any(static point => !point.Taken));
                await services.quests.ClaimQuestRewardAsync(
                    new ClaimQuestRewardRequest
                    {
                        Type = board.Type,
                        Season = board.Season,
                        Tour = board.Tour,
                        PointsToTake = { board.Points.First(static point => !point.Taken).PointId },
                    }
                );
                break;
        }
        Tell("done", deed);
        await TellHoldings();
    }

    [GeneratedRegex("^[1-8]1..$")]
    private static partial Regex Fighter();
}
