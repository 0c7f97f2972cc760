using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Counts unclaimed token deposits. Placed on the corner of its parent.</summary>
public sealed class VoucherCounterComponent : Part
{
    // Beside the last digit, not over it.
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

/// <summary>The tokens that the current division pays in total. Hidden if there are none.</summary>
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
