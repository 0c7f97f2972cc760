using Hollin.Screens;
using Orrery.UI;

namespace Client.Tests;

/// <summary>Presses what there is to press, one thing after the other.</summary>
public sealed class ButtonTests
{
    // These start something that takes its time, or end the game. Other tests press them.
    static readonly string[] pressedElsewhere = ["Battle", "Log out"];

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
        foreach (string scene in SampleScenes.names.Except(hasShop ? notVisited : [.. notVisited, "offer"]))
        {
            for (int i = 0; Open(scene).ElementAtOrDefault(i) is { } button; i++)
            {
                string name = $"{scene}: {button}";
                button.Press();
                Frames(5);
                if (Array.Exists(nowhere, game.player.Sees))
                    dead.Add(name);
            }
        }
        Assert.Empty(dead);
        Assert.Empty(game.errors);

        List<Button> Open(string scene)
        {
            game.player.Screens.HideAll(
                immediately: true,
                except: static screen => screen is MainScreen or RootScreen || screen is { TakesFocus: false } and not PopupHintScreen
            );
            game.UntilMainScreen();
            if (scene != "main")
                SampleScenes.Open(scene);
            Frames(5);
            return
            [
                .. game
                    .player.Screens.Focused!.FindAll<Button>()
                    .Where(static button => button is { IsOnScreen: true, IsUsable: true } && !pressedElsewhere.Contains(button.Text.ToString())),
            ];
        }

        void Frames(int count)
        {
            for (int i = 0; i < count; i++)
                game.player.Engine.RunFrame(0.1f);
        }
    }
}
