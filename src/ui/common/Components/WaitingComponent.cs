using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>
/// Shows a wheel in place of its content while something is fetched. When that fails, or takes too long, a hint says so and
/// the old content is back.
/// </summary>
public sealed class WaitingComponent : Part
{
    const float longestWait = 9;

    readonly Part content, loader;
    CancellationTokenSource? fetching;

    public WaitingComponent(Part content)
    {
        this.content = content;
        (Width, Height) = (Length.Fill, Length.Fill);
        Children = [content, loader = new Part { Anchor = Place.Center, IsHiddenByDefault = true, Children = [new Spinner(96)] }];
    }

    public void SetLoading(bool isLoading) => (loader.IsShown, content.IsShown) = (isLoading, !isLoading);

    /// <summary>A later call takes the place of an earlier one. Hiding the part ends it without a word.</summary>
    /// <returns>Whether the answer has come.</returns>
    public async Task<bool> Fetch(Func<CancellationToken, Task> fetch)
    {
        fetching?.Cancel();
        var mine = fetching = new CancellationTokenSource();
        SetLoading(true);
        try
        {
            await (await Task.WhenAny(fetch(mine.Token), TooLong(mine.Token)));
            return mine == fetching;
        }
        catch (Exception e) when (mine == fetching)
        {
            Log.Warning($"{Screen?.Name} shows what it had: {e.Message}");
            PopupHintScreen.Show(Texts.CommonNotLoaded);
            return false;
        }
        catch (Exception)
        {
            return false;
        }
        finally
        {
            mine.Cancel();
            if (mine == fetching)
                SetLoading(false);
        }
    }

    protected override void OnHideBegin()
    {
        var running = fetching;
        fetching = null;
        running?.Cancel();
    }

    static async Task TooLong(CancellationToken cancel)
    {
        await Engine.current.frame.Delay(longestWait, unscaled: true, cancel);
        throw new TimeoutException("the server did not answer in time.");
    }
}
