using Grpc.Core;
using Hollin;
using Hollin.Screens;
using Orrery.App;

namespace Orrery.UI;

/// <summary>
/// Room for something that has to be fetched: a wheel until it is there. When it can't be had, a hint tells the player, and
/// what was shown before comes back; without any, a sentence and a button that tries again.
/// </summary>
public sealed class WaitingView : Part
{
    /// <summary>Seconds after which a silent server counts as out of reach. What it says later is shown all the same.</summary>
    public const float patience = 8;

    readonly Part content,
        wheel;
    readonly Column note;
    readonly Label noteText;
    readonly Button retryButton;
    bool hasContent;
    int latest;

    public WaitingView(Part content)
    {
        this.content = content;
        (Width, Height) = (Length.Fill, Length.Fill);
        content.IsShown = false;
        Children =
        [
            content,
            wheel = new Part
            {
                Anchor = Place.Center,
                IsHiddenByDefault = true,
                Transition = new Transition(Theme.PanelTime),
                Children = [new Spinner(90)],
            },
            note = new Column
            {
                Anchor = Place.Center,
                Align = Place.Top,
                Gap = 30,
                IsHiddenByDefault = true,
                Children =
                [
                    noteText = new Label(style: Theme.Title)
                    {
                        MaxWidth = 1000,
                        Align = Place.Top,
                        IsBalanced = true,
                    },
                    retryButton = new Button(Texts.MaintenanceRetry, "Refresh") { IsHiddenByDefault = true, Pressed = () => Retry?.Invoke() },
                ],
            },
        ];
    }

    /// <summary>Fetches it once more. Offered when there is nothing else to show.</summary>
    public Action? Retry { get; set; }

    public bool IsWaiting => wheel.IsShown;

    /// <param name="keepsContent">What is there stays in sight below the wheel.</param>
    public void ShowWaiting(bool keepsContent = false)
    {
        if (IsWaiting && content.IsShown == (hasContent && keepsContent))
            return;
        (wheel.IsShown, note.IsShown, content.IsShown) = (true, false, hasContent && keepsContent);
        LosePatience(++latest).Forget();
    }

    public void ShowContent()
    {
        (hasContent, latest) = (true, latest + 1);
        (wheel.IsShown, note.IsShown, content.IsShown) = (false, false, true);
    }

    /// <summary>There is nothing to show, and this says why.</summary>
    public void ShowNothing(TextRef why)
    {
        (hasContent, latest, noteText.Text) = (false, latest + 1, why);
        wheel.IsShown = false;
        retryButton.IsShown = false;
        content.IsShown = false;
        note.IsShown = true;
    }

    /// <summary>It could not be fetched.</summary>
    public void ShowTrouble(Exception cause)
    {
        var why = Trouble.Report(cause, $"{Screen?.Name} has not got its content") ? Texts.CommonNoAnswer : Texts.CommonStumbled;
        if (IsOnScreen)
            ShowFailure(why);
    }

    public void ShowFailure(TextRef why)
    {
        PopupHintScreen.Show(why);
        (latest, noteText.Text) = (latest + 1, why);
        wheel.IsShown = false;
        content.IsShown = hasContent;
        note.IsShown = !hasContent;
        retryButton.IsShown = Retry != null;
    }

    /// <summary>Waits for the work and shows the content, or the failure.</summary>
    /// <returns>Whether it has worked.</returns>
    public async Task<bool> Fetch(Func<Task> work, bool keepsContent = false)
    {
        ShowWaiting(keepsContent);
        try
        {
            await work();
        }
        catch (Exception e) when (e is OperationCanceledException or RpcException { StatusCode: StatusCode.Cancelled })
        {
            return false;
        }
        catch (Exception e)
        {
            ShowTrouble(e);
            return false;
        }
        if (IsOnScreen)
            ShowContent();
        return true;
    }

    async Task LosePatience(int mine)
    {
        await Engine.current.frame.Delay(patience, unscaled: true);
        if (mine == latest && IsOnScreen)
            ShowFailure(Texts.CommonNoAnswer);
    }
}
