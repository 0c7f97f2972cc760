using Hollin.Screens;
using Orrery.App;
using Orrery.UI;

namespace Client.Tests;

/// <summary>Presses what there is to press, one thing after the other.</summary>
public sealed class ButtonTests
{
    // These start something that takes its time, or end the game. Other tests press them.
    static readonly string[] pressedElsewhere = ["Battle", "Create", "Log out"];

    // No places that the game itself opens.
    static readonly string[] notVisited =
    [
        "account-switch",
        "battle-numbers",
        "complaint",
        "consent",
        "login",
        "pre-battle",
        "pre-battle-start",
        "private-room",
        "replay",
        "result",
        "result-defeat",
        "result-none",
        "search",
        "search-alone",
        "tutorial",
        "workshop",
        "workshop-maps",
        "workshop-new",
    ];

    [Theory]
    [InlineData("new-player", true)]
    [InlineData(SampleScenes.player, true)]
    [InlineData("practised-player", false)]
    public void NoneLeadsToAPageThatDoesNotExist(string newPlayer, bool hasShop)
    {
        string offers = PlayedGame.ReadContent("shop"),
            none = offers[..offers.IndexOf(",\n  \"items\"", StringComparison.Ordinal)] + " }";
        using var game = new PlayedGame(newPlayer, hasShop ? [] : [("shop", offers, none)]);
        game.UntilMainScreen();
        string[] nowhere = [Texts.CommonNoAddress.ToString(), Texts.CommonNotOpen.ToString()];
        var dead = new List<string>();
        var known = new HashSet<string>();
        var ways = new Queue<Way>(SampleScenes.names.Except(hasShop ? notVisited : [.. notVisited, "offer"]).Select(static scene => new Way(scene, null)));
        while (ways.TryDequeue(out var way))
        {
            var buttons = Follow(way);
            bool isLeft = false;
            for (int i = 0; i < buttons.Length; i++)
            {
                if (!known.Add(NameOf(buttons[i])) && way.press != null)
                    continue;
                if (isLeft && i >= (buttons = Follow(way)).Length)
                    break;
                string name = $"{way}: {buttons[i]}";
                string[] before = Array.ConvertAll(buttons, NameOf);
                buttons[i].Press();
                Settle();
                var after = Buttons();
                // Most pages open again and again otherwise, which takes longer than all presses.
                isLeft = !after.Select(NameOf).SequenceEqual(before);
                if (Array.Exists(nowhere, game.player.Sees))
                    dead.Add(name);
                // Pages behind tabs and questions have buttons of their own.
                else if (way.press == null && Array.Exists(after, button => !known.Contains(NameOf(button))))
                    ways.Enqueue(way with { press = i });
                if (!isLeft)
                    buttons = after;
            }
        }
        Assert.Empty(dead);
        Assert.Empty(game.errors);

        Button[] Follow(Way way)
        {
            game.player.Screens.HideAll(
                immediately: true,
                except: static screen => screen is MainScreen or RootScreen || screen is { TakesFocus: false } and not PopupHintScreen
            );
            game.UntilMainScreen();
            if (way.scene != "main")
                SampleScenes.Open(way.scene);
            Settle();
            if (way.press is { } press)
            {
                Buttons().ElementAtOrDefault(press)?.Press();
                Settle();
            }
            return Buttons();
        }

        Button[] Buttons() =>
            [
                .. game
                    .player.Screens.Focused!.FindAll<Button>()
                    .Where(static button => button is { IsOnScreen: true, IsUsable: true } && !pressedElsewhere.Contains(button.Text.ToString())),
            ];

        // Much of a page comes with the server's answers.
        void Settle()
        {
            for (int i = 0; i < 5; i++)
                game.player.Engine.RunFrame(0.1f);
            game.Until(static () => CallsThrottle.UntilAnswered().IsCompleted, "The server's answer");
            game.player.Frame();
        }
    }

    /// <summary>With what stands beside it, which tells one task's button from the next one's. Times and amounts change.</summary>
    static string NameOf(Button button)
    {
        var words = (button.Parent ?? button).FindAll<Label>().Select(static label => label.Shown.ToString());
        return string.Concat($"{button.Screen}: {button} {string.Join(' ', words)}".Where(static letter => !char.IsDigit(letter)));
    }

    /// <param name="press">The button of the scene that is pressed first, if any.</param>
    readonly record struct Way(string scene, int? press);
}
