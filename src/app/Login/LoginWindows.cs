using Hollin.Screens;

namespace Orrery;

/// <summary>What a login asks the player. Each window closes with its answer, and when the login is cancelled.</summary>
static class LoginWindows
{
    const float secondsBetweenLooks = 0.5f,
        secondsBetweenQuestions = 3f;

    /// <summary>Another window on this machine plays with the same account: waits until it closes, or the player wants to go on here.</summary>
    public static async Task AwaitOtherWindow(CancellationToken cancel)
    {
        bool playsHere = false;
        var window = Open(selector => selector.ShowOtherWindow(() => playsHere = true));
        try
        {
            while (!playsHere && Engine.current.data.IsShared())
                await Engine.current.frame.Delay(secondsBetweenLooks, unscaled: true, cancel);
        }
        finally
        {
            window.Hide();
        }
    }

    /// <summary>The player is in a battle on another machine: waits until it is over, or he gives it up, which is true.</summary>
    public static async Task<bool> AwaitOtherBattle(Func<Task<bool>> isStillOn, CancellationToken cancel)
    {
        var engine = Engine.current;
        // One that this game has just left may still be on its way out.
        await engine.frame.Delay(secondsBetweenLooks, unscaled: true, cancel);
        if (!await isStillOn())
            return false;
        bool playsHere = false;
        var window = Open(selector => selector.ShowOtherBattle(() => playsHere = true));
        try
        {
            do
            {
                double next = engine.time.unscaledNow + secondsBetweenQuestions;
                await engine.frame.WaitUntil(() => playsHere || engine.time.unscaledNow > next, cancel);
            } while (!playsHere && await isStillOn());
        }
        finally
        {
            window.Hide();
        }
        return playsHere;
    }

    /// <summary>Lets him log in: one window for each attempt, until one has brought a session.</summary>
    /// <param name="wasTakenOver">Somebody has logged in with his account elsewhere.</param>
    public static async Task Login(Identity identity, bool wasTakenOver, CancellationToken cancel)
    {
        for (bool hasFailed = false; ; hasFailed = true)
        {
            var promise = new TaskCompletionSource<LoginAuthToken>(TaskCreationOptions.RunContinuationsAsynchronously);
            using var left = cancel.Register(() => promise.TrySetCanceled(cancel));
            var window = Open(selector =>
            {
                selector.SetData(identity, promise);
                if (hasFailed)
                    selector.ShowRefused();
                else if (wasTakenOver)
                    selector.ShowTakenOver();
                else if (identity.isClosed)
                    selector.ShowClosed();
            });
            try
            {
                var token = await promise.Task;
                if (token.token.Length > 0 && await identity.StartSession(token) && !identity.sessionToken.isEmpty)
                    return;
            }
            finally
            {
                window.Hide();
            }
        }
    }

    static Screen Open(Action<ILoginSelector> prepare) =>
        ScreenStack.current.Open(NetworkSettings.config.loginScreen, screen => prepare((ILoginSelector)screen))
        ?? throw new InvalidOperationException("There is no login screen.");
}
