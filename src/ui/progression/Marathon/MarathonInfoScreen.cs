namespace Orrery.UI;

public sealed class MarathonInfoScreen()
    : InfoScreen(
        Texts.InfoMarathon,
        ("ShoePrint", Texts.InfoMarathon1),
        ("Gift", Texts.InfoMarathon2),
        ("LinkVariant", Texts.InfoMarathon3),
        ("TreasureChest", Texts.InfoMarathon4)
    );
