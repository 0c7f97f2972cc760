using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>How many deposits of tokens wait to be claimed. It lies over the corner of what it stands in.</summary>
public sealed class VoucherCounterComponent : Part
{
    // Beside the last digit of a narrow pill, not over it.
    readonly Badge counter = new() { Offset = new float2(4, 2) };
    readonly RedrawModule redraw;

    public VoucherCounterComponent()
    {
        (IsFloating, Width, Height) = (true, Length.Fill, Length.Fill);
        Add(counter);
        redraw = AddModule(new RedrawModule(Redraw));
    }

    protected override void OnShowBegin() => redraw.Follow(Metagame.tokens.allVouchers);

    void Redraw() => counter.Count = Metagame.tokens.allVouchers.Value?.Count(static voucher => voucher is { Claimed: false, IsWithdraw: false }) ?? 0;
}

/// <summary>How many tokens the current division hands out over all places. Without any it hides.</summary>
public sealed class CMTokenRewardTotalComponent() : Label("", Theme.Value with { Size = 23, Color = Theme.Rarity[6] })
{
    protected override void OnShowBegin()
    {
        var tokens = Metagame.leaderboards.GetCurrentDivisionTotalRewards()?.Find(static row => row.reward.isToken);
        Tip = Texts.LeaderboardTokens;
        if (tokens is { reward: not null } found)
            Text = $"<icon=HexagonMultiple> {NumberFormatter.FormatKMB(found.amount)}";
        else
            Hide(immediately: true);
    }
}
