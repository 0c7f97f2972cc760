using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Shows whoever watches the other player's side.</summary>
sealed class SwitchPlayersButtonComponent() : Button(icon: "SwapHorizontal");
