using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Bridges the time until the server has said what is in a chest, then opens it and hands over to the <see cref="RewardScreen"/>.</summary>
public sealed class ChestScreen : Screen
{
    /// <summary>The player looks at the open chest; a press ends it.</summary>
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

    /// <summary>Nothing happens when it is known already that nothing has come.</summary>
    /// <param name="rewardsTask">Null when the request has failed; it tells the player itself.</param>
    /// <param name="onCantShow">Runs when this kind of reward comes in no chest.</param>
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

    // The reward is on its way; leaving would hide it.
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
