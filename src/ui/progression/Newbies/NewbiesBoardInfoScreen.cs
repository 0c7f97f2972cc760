using Orrery.App;

namespace Orrery.UI;

public sealed class NewbiesBoardInfoScreen()
    : InfoScreen(Texts.InfoFirstSteps, ("ClipboardCheck", Texts.InfoFirstStepsText.With(ServerConfigs.GetNewbiesBoardMinScoreToUnlockBountyBoard())));
