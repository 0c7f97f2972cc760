using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Shows a chest until the server has sent its content, then opens it and shows the <see cref="RewardScreen"/>.</summary>
public sealed class ChestScreen : Screen
{
    /// <summary>How long the open chest is shown; a press ends it.</summary>
    public const int SHOW_REWARDS_DELAY_MS = 1200;

    readonly Label header;
    readonly ChestComponent chest;
    readonly Task<IReadOnlyList<RewardProto>?> rewardsTask;

    ChestScreen(RewardsConfig.RewardDescription description, Task<IReadOnlyList<RewardProto>?> rewardsTask)
    {
        (CoversAll, this.rewardsTask) = (true, rewardsTask);
        Children =
        [
            new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                IsLayer = true,
                Background = Shore.Night(0.42f, 0.86f),
            },
            chest = new ChestComponent
            {
                Anchor = Place.Center,
                Offset = new float2(0, 70),
                color = description.color,
            },
            header = new Label(description.name, Theme.Display with { Size = 92, Outline = 7, OutlineColor = Theme.Ink })
            {
                Anchor = Place.Top,
                Margin = new Edges(0, 70, 0, 0),
            },
        ];
        header.IsShown = description.name != null;
    }

    /// <summary>Does nothing if it's already known that there is no reward.</summary>
    /// <param name="rewardsTask">Null if the request has failed; it informs the player itself.</param>
    /// <param name="onCantShow">Called if this kind of reward has no chest.</param>
    public static void Show(RewardType chestType, Task<IReadOnlyList<RewardProto>?> rewardsTask, Action onCantShow)
    {
        if (rewardsTask.IsCompletedSuccessfully && rewardsTask.Result is not { Count: > 0 })
            return;
        if (RewardsConfig.instance.GetRewardDescription(chestType, out var description) && description.tessform.path == "goods/chest")
            ScreenStack.current.Show(new ChestScreen(description, rewardsTask));
        else
            onCantShow();
    }

    protected override Task OnLoad(CancellationToken ended) => chest.Load();

    protected override void OnShowBegin() => Play().Forget();

    // Stays open: the reward is on its way.
    protected override bool OnBack() => true;

    async Task Play()
    {
        if (await OpenChest() is { Count: > 0 } rewards && State <= PartState.Shown)
            RewardScreen.Show(rewards, completed: () => Hide(immediately: true));
        else
            Hide();
    }

    async Task<IReadOnlyList<RewardProto>?> OpenChest()
    {
        chest.SetShaking();
        chest.ShowLoadingAnimation(true);
        var shaking = new SoundRef("chest-shake").Play();
        var rewards = await rewardsTask;
        shaking?.Stop();
        chest.ShowLoadingAnimation(false);
        if (rewards == null)
        {
            chest.SetClosed();
            return null;
        }
        chest.SetOpening();
        await Engine.current.frame.WaitUntil(() => chest.IsOpenedState() || State >= PartState.Hiding);
        await WaitFor.KeyDown(SHOW_REWARDS_DELAY_MS);
        return rewards;
    }
}
