namespace Orrery.UI;

public sealed class BountyBoardInfoScreen()
    : InfoScreen(
        Texts.InfoBounty,
        ("ClipboardCheck", Texts.InfoBounty1),
        ("TimerSandEmpty", Texts.InfoBounty2),
        ("DiceMultiple", Texts.InfoBounty3),
        ("HexagonMultiple", Texts.InfoBounty4),
        ("CardsPlaying", Texts.InfoBounty5)
    );
