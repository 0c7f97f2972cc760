using Cindermoor.Interop;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>What an expedition can bring, without amounts.</summary>
public sealed class ExpeditionRewardsInfoScreen : PopupWindow
{
    readonly ListPart<RewardContainerComponent> rewards;

    public ExpeditionRewardsInfoScreen()
        : base(1300) =>
        content.Add(
            // There may be a dozen kinds.
            new ScrollView(
                rewards = new ListPart<RewardContainerComponent>(static () => new RewardContainerComponent(0.7f))
                {
                    Arrangement = Arrangement.Flow,
                    Gap = 10,
                    Width = Length.Fill,
                    Align = Place.Top,
                }
            )
            {
                Height = Length.Content,
                MaxHeight = 860,
            }
        );

    public IReadOnlyList<RewardProto> data { get; set; } = [];

    protected override void OnShowBegin()
    {
        background.SetTitle(Texts.ExpeditionsRewards, "");
        rewards.SetItems(data, static (item, reward) => item.SetData(reward, isDefaultReward: true));
    }
}

public sealed class ExpeditionsInfoScreen()
    : InfoScreen(
        Texts.InfoExpeditions,
        ("SailBoat", Texts.InfoExpeditions1),
        ("AccountGroup", Texts.InfoExpeditions2),
        ("Skull", Texts.InfoExpeditions3),
        ("TimerSandEmpty", Texts.InfoExpeditions4)
    );
