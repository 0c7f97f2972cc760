using Orrery.Configs;

namespace Orrery.UI;

public sealed class NewbiesBoardInfoScreen()
    : InfoScreen(Texts.InfoFirstSteps, ("ClipboardCheck", Texts.InfoFirstStepsText.With(ServerConfigs.GetNewbiesBoardMinScoreToUnlockBountyBoard())));
